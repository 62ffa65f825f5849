/*
 * Scans codes with the ML Kit plugin and offers the same controls as the browser's camera. The
 * listener is added before the scan starts, so that no early code is missed, and `stop` undoes
 * both. The view is not used.
 */
import { BarcodeFormat, BarcodeScanner } from '@capacitor-mlkit/barcode-scanning';
import type { Barcode, BarcodeCamera, BarcodeView } from './barcode-camera';

const formats = [
  BarcodeFormat.Ean13,
  BarcodeFormat.Ean8,
  BarcodeFormat.UpcA,
  BarcodeFormat.UpcE,
  BarcodeFormat.Code39,
  BarcodeFormat.Code128,
  BarcodeFormat.Itf,
  BarcodeFormat.QrCode,
  BarcodeFormat.DataMatrix,
];

export async function openBarcodeCamera(_: BarcodeView, onCodes: (codes: Barcode[]) => void): Promise<BarcodeCamera> {
  // A code without a raw value is left out, since `text` must be a string.
  const listener = await BarcodeScanner.addListener('barcodesScanned', ({ barcodes }) =>
    onCodes(barcodes.flatMap(({ format, rawValue }) => (rawValue === undefined ? [] : { format, text: rawValue }))),
  );
  const stop = async () => {
    await listener.remove();
    await BarcodeScanner.stopScan();
  };
  try {
    await BarcodeScanner.startScan({ formats });
    const { available } = await BarcodeScanner.isTorchAvailable();
    return {
      hasTorch: available,
      setTorch: (on) => (on ? BarcodeScanner.enableTorch() : BarcodeScanner.disableTorch()),
      stop,
    };
  } catch (error) {
    // Also reached when the scan runs but the question about the torch fails.
    await stop();
    throw error;
  }
}
