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

    /// Reads the text in a JPEG, which is passed as base64. Returns its lines from top to bottom.
    @objc func read(_ call: CAPPluginCall) {
        guard let base64 = call.getString("picture"), let picture = Data(base64Encoded: base64) else {
            call.reject("The picture cannot be read")
            return
        }

        DispatchQueue.global(qos: .userInitiated).async {
            let request = VNRecognizeTextRequest()
            request.recognitionLevel = .accurate
            request.recognitionLanguages = ["zh-Hans", "en-US"]
            do {
                try VNImageRequestHandler(data: picture, options: [:]).perform([request])
                let observations = request.results ?? []
                call.resolve(["lines": observations.compactMap { $0.topCandidates(1).first?.string }])
            } catch {
                call.reject(error.localizedDescription)
            }
        }
    }
}
