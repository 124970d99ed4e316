// Web worker of the PDF viewer. Workers don't share the polyfills of the page.
import '@/util/polyfills'
import 'pdfjs-dist/legacy/build/pdf.worker.mjs'
