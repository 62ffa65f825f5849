/** The running camera of a scan: of the device, or of the browser. */
export interface BarcodeCamera {
  hasTorch: boolean;
  setTorch(on: boolean): Promise<void>;
  stop(): Promise<void>;
}

export interface BarcodeView {
  /** Shows the picture in a browser; on a device the picture lies behind the whole application. */
  video: HTMLVideoElement;
  /** What the user aims with, in the middle of the picture. */
  frame: HTMLElement;
}

export interface Barcode {
  format: string;
  text: string;
}

/** Codes of these kinds with another length are misread. */
const lengths: Record<string, [min: number, max: number]> = {
  CODE39: [3, 40],
  ITF: [4, 50],
  CODE128: [4, 50],
};

export function isPlausible({ format, text }: Barcode): boolean {
  const [min, max] = lengths[format.toUpperCase().replace('_', '')] ?? [1, Infinity];
  return text.length >= min && text.length <= max;
}

/** The part of the picture that lies under the frame, where the picture fills the view and both are centred. */
export function framedPart(
  picture: { width: number; height: number },
  view: { width: number; height: number },
  frame: { width: number; height: number },
): { x: number; y: number; width: number; height: number } {
  const scale = Math.max(view.width / picture.width, view.height / picture.height);
  const width = Math.min(picture.width, Math.round(frame.width / scale));
  const height = Math.min(picture.height, Math.round(frame.height / scale));
  return { x: Math.round((picture.width - width) / 2), y: Math.round((picture.height - height) / 2), width, height };
}
