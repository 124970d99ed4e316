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
        let messageReceived = Notification.Name("kJPUSHNetworkDidReceiveMessageNotification")
        NotificationCenter.default.addObserver(self, selector: #selector(forwardMessage(_:)), name: messageReceived, object: nil)

        SceneDelegateProxy.shared.scene(scene, willConnectTo: session, options: connectionOptions)
    }

    func scene(_ scene: UIScene, openURLContexts URLContexts: Set<UIOpenURLContext>) {
        SceneDelegateProxy.shared.scene(scene, openURLContexts: URLContexts)
    }

    func scene(_ scene: UIScene, continue userActivity: NSUserActivity) {
        SceneDelegateProxy.shared.scene(scene, continue: userActivity)
    }

    /// Sends a push message to the web app as a notification, because the push plugin ignores messages.
    @objc private func forwardMessage(_ message: Notification) {
        let content = message.userInfo?["content"] as? String ?? ""
        let extras = message.userInfo?["extras"] as? [String: Any] ?? [:]
        DispatchQueue.main.async {
            let webApp = self.window?.rootViewController as? CAPBridgeViewController
            webApp?.bridge?.plugin(withName: "JPush")?.notifyListeners(
                "notificationReceived",
                data: ["content": content, "rawData": ["extra": extras]]
            )
        }
    }
}
