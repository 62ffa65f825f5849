/*
 * Scans codes in a browser: it draws the framed part of the video onto a canvas and has ZXing's
 * WebAssembly decoder read it, one picture after another. Opening waits for the stream, the
 * playback and the decoder; then the loop goes on by itself until `stop` clears `running`.
 */
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import type { ReadResult, ReaderOptions } from 'zxing-wasm/reader';
import decoderFile from 'zxing-wasm/reader/zxing_reader.wasm';
import { framedPart } from './barcode-camera';
import type { Barcode, BarcodeCamera, BarcodeView } from './barcode-camera';

const options: ReaderOptions = {
  formats: ['EAN13', 'EAN8', 'UPCA', 'UPCE', 'Code39', 'Code128', 'ITF', 'QRCode', 'DataMatrix'],
};

/**
 * Only one zero goes: '0012345678905' becomes '012345678905'.
 */
function toBarcode({ format, symbology, text }: ReadResult): Barcode {
  // The decoder writes a UPC-A code of 12 digits as the EAN-13 code that it also is.
  return { format: symbology, text: format === 'EAN13' ? text.replace(/^0/, '') : text };
}

export async function openBarcodeCamera(
  { video, frame }: BarcodeView,
  onCodes: (codes: Barcode[]) => void,
): Promise<BarcodeCamera> {
  // Loads while the user answers the browser's question.
  const decoder = prepareZXingModule({
    overrides: { locateFile: () => new URL(decoderFile, document.baseURI).href },
    fireImmediately: true,
  });
  // Keeps a failed load from being reported as unhandled while the user is still being asked. The
  // failure is not lost: `Promise.all` below awaits the same promise.
  decoder.catch(() => undefined);
  const stream = await navigator.mediaDevices.getUserMedia({
    video: { facingMode: 'environment', width: { ideal: 1920 }, height: { ideal: 1080 } },
  });
  const [track] = stream.getVideoTracks();
  let running = true;
  const stop = async () => {
    running = false;
    stream.getTracks().forEach((each) => each.stop());
    video.srcObject = null;
  };

  const canvas = document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
  const look = async () => {
    const picture = { width: video.videoWidth, height: video.videoHeight };
    const { x, y, width, height } = framedPart(picture, video.getBoundingClientRect(), frame.getBoundingClientRect());
    // Before the first picture the video measures 0 by 0, and `getImageData` throws for an empty
    // area.
    if (!width || !height) return;
    Object.assign(canvas.canvas, { width, height });
    canvas.drawImage(video, x, y, width, height, 0, 0, width, height);
    const found = await readBarcodes(canvas.getImageData(0, 0, width, height), options);
    // The scan can be stopped while the decoder is at work; its late result is dropped.
    if (running && found.length) onCodes(found.map(toBarcode));
  };
  const lookOn = async () => {
    while (running) {
      await look();
      // The next look starts only after the last one has ended, so pictures don't pile up behind a
      // slow decoder.
      await new Promise(requestAnimationFrame);
    }
  };

  try {
    video.srcObject = stream;
    await Promise.all([video.play(), decoder]);
  } catch (error) {
    // The camera is on already at this point, and the caller gets nothing to stop it with.
    await stop();
    throw error;
  }
  void lookOn();
  return {
    hasTorch: 'torch' in (track.getCapabilities?.() ?? {}),
    setTorch: (torch) => track.applyConstraints({ advanced: [{ torch } as MediaTrackConstraintSet] }),
    stop,
  };
}
