import UIKit
import Capacitor

class SceneDelegate: UIResponder, UIWindowSceneDelegate {
    var window: UIWindow?

    func scene(_ scene: UIScene, willConnectTo session: UISceneSession, options connectionOptions: UIScene.ConnectionOptions) {
        guard let windowScene = scene as? UIWindowScene else { return }

        window = UIWindow(windowScene: windowScene)
        window?.rootViewController = CAPBridgeViewController()
        window?.makeKeyAndVisible()

        // This is the value of the push service's constant kJPFNetworkDidReceiveMessageNotification.
        let received = Notification.Name("kJPUSHNetworkDidReceiveMessageNotification")
        NotificationCenter.default.addObserver(self, selector: #selector(passOn(_:)), name: received, object: nil)

        SceneDelegateProxy.shared.scene(scene, willConnectTo: session, options: connectionOptions)
    }

    func scene(_ scene: UIScene, openURLContexts URLContexts: Set<UIOpenURLContext>) {
        SceneDelegateProxy.shared.scene(scene, openURLContexts: URLContexts)
    }

    func scene(_ scene: UIScene, continue userActivity: NSUserActivity) {
        SceneDelegateProxy.shared.scene(scene, continue: userActivity)
    }

    /// The push plugin reports notifications but no messages, so this reports messages as the same event.
    @objc private func passOn(_ message: Notification) {
        let content = message.userInfo?["content"] as? String ?? ""
        let extras = message.userInfo?["extras"] as? [String: Any] ?? [:]
        DispatchQueue.main.async {
            let client = self.window?.rootViewController as? CAPBridgeViewController
            client?.bridge?.plugin(withName: "JPush")?.notifyListeners(
                "notificationReceived",
                data: ["content": content, "rawData": ["extra": extras]]
            )
        }
    }
}
