// The PDF library's web worker. The build creates a separate file from this module.
import 'pdfjs-dist/legacy/build/pdf.worker.min.mjs';
