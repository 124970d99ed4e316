import Capacitor
import Foundation
import Vision

@objc(TextReaderPlugin)
public class TextReaderPlugin: CAPPlugin, CAPBridgedPlugin {
    public let identifier = "TextReaderPlugin"
    public let jsName = "TextReader"
    public let pluginMethods: [CAPPluginMethod] = [
        CAPPluginMethod(name: "read", returnType: CAPPluginReturnPromise)
    ]

    /// Takes a JPEG as base64 text and returns its lines of text from top to bottom.
    @objc func read(_ call: CAPPluginCall) {
        guard let text = call.getString("picture"), let picture = Data(base64Encoded: text) else {
            call.reject("The picture cannot be read")
            return
        }

        DispatchQueue.global(qos: .userInitiated).async {
            let request = VNRecognizeTextRequest()
            request.recognitionLevel = .accurate
            request.recognitionLanguages = ["zh-Hans", "en-US"]
            do {
                try VNImageRequestHandler(data: picture, options: [:]).perform([request])
                let found = request.results ?? []
                call.resolve(["lines": found.compactMap { $0.topCandidates(1).first?.string }])
            } catch {
                call.reject(error.localizedDescription)
            }
        }
    }
}
