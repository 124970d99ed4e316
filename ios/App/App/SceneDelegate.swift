import UIKit
import Capacitor

class SceneDelegate: UIResponder, UIWindowSceneDelegate {
    var window: UIWindow?

    func scene(_ scene: UIScene, willConnectTo session: UISceneSession, options connectionOptions: UIScene.ConnectionOptions) {
        guard let windowScene = scene as? UIWindowScene else { return }

        let client = CAPBridgeViewController()
        window = UIWindow(windowScene: windowScene)
        window?.rootViewController = client
        window?.makeKeyAndVisible()
        passOnMessages(to: client)

        SceneDelegateProxy.shared.scene(scene, willConnectTo: session, options: connectionOptions)
    }

    func scene(_ scene: UIScene, openURLContexts URLContexts: Set<UIOpenURLContext>) {
        SceneDelegateProxy.shared.scene(scene, openURLContexts: URLContexts)
    }

    func scene(_ scene: UIScene, continue userActivity: NSUserActivity) {
        SceneDelegateProxy.shared.scene(scene, continue: userActivity)
    }

    /// The push plugin reports the service's notifications, but not its messages: they take the same way from here.
    private func passOnMessages(to client: CAPBridgeViewController) {
        // What the service's constant kJPFNetworkDidReceiveMessageNotification holds.
        let name = Notification.Name("kJPUSHNetworkDidReceiveMessageNotification")
        NotificationCenter.default.addObserver(forName: name, object: nil, queue: .main) { [weak client] message in
            let content = message.userInfo?["content"] as? String ?? ""
            let extras = message.userInfo?["extras"] as? [String: Any] ?? [:]
            client?.bridge?.plugin(withName: "JPush")?.notifyListeners(
                "notificationReceived",
                data: ["content": content, "rawData": ["extra": extras]]
            )
        }
    }
}
