/*
 * Checks the rules for plausible codes and for the framed part directly, then `scanBarcode` with a
 * fake camera behind `loadCamera`. `see` hands codes in as a camera would, and `opening` holds the
 * camera back until a test lets it open.
 */
import { TestBed } from '@angular/core/testing';
import { EventBus } from '../events';
import { framedPart, isPlausible } from './barcode-camera';
import type { Barcode } from './barcode-camera';
import { CameraUtil } from './camera-util';

// Case and the underscore don't count: 'CODE_39' and 'Code39' both need at least 3 characters. A
// kind without listed lengths needs only one.
it.each([
  ['CODE_39', '12', false],
  ['Code39', '123', true],
  ['ITF', '123', false],
  ['QR_CODE', '1', true],
])('%s with "%s" is plausible: %s', (format, text, plausible) => expect(isPlausible({ format, text })).toBe(plausible));

it('reads the part of the picture that shows under the frame', () => {
  // The upright view shows the middle of the lying picture at half its size.
  const part = framedPart({ width: 1280, height: 720 }, { width: 300, height: 360 }, { width: 250, height: 100 });
  // The scale is max(300/1280, 360/720) = 0.5, so the frame of 250 by 100 covers 500 by 200.
  // Centred, that leaves (1280 - 500) / 2 = 390 and (720 - 200) / 2 = 260.
  expect(part).toEqual({ x: 390, y: 260, width: 500, height: 200 });
});

describe('a scan', () => {
  const camera = { hasTorch: false, setTorch: vi.fn(), stop: vi.fn() };
  let see: (codes: Barcode[]) => void;
  let opening: Promise<unknown>;

  const scan = (closing: AbortSignal) => {
    const view = { video: document.createElement('video'), frame: document.createElement('div') };
    const util = TestBed.inject(CameraUtil);
    vi.spyOn(util, 'loadCamera').mockResolvedValue(async (_, onCodes) => {
      see = onCodes;
      await opening;
      return camera;
    });
    // The code's promise is wrapped in an object, because resolving with the promise itself would
    // wait for the end of the scan.
    return new Promise<{ code: Promise<string | undefined> }>((opened) => {
      const code = util.scanBarcode(view, closing, () => opened({ code }));
      // A scan closed early never calls `opened`, so its end has to resolve this instead.
      void code.then(() => opened({ code }));
    });
  };

  beforeEach(() => {
    camera.stop.mockClear();
    opening = Promise.resolve();
  });

  it('gives the first code that can be one, stops the camera and is counted once', async () => {
    const counted = vi.fn();
    TestBed.inject(EventBus).on('analytics:bacode:opened', counted);
    const { code } = await scan(new AbortController().signal);
    // Two characters are too few for ITF, which needs 4, so the scan goes on.
    see([{ format: 'ITF', text: '12' }]);
    see([
      { format: 'EAN_13', text: 'first' },
      { format: 'EAN_13', text: 'second' },
    ]);
    expect(await code).toBe('first');
    expect([camera.stop.mock.calls.length, counted.mock.calls.length]).toEqual([1, 1]);
  });

  it('stops a camera that opens only after the user has gone', async () => {
    const closing = new AbortController();
    let open: (value?: unknown) => void = () => undefined;
    opening = new Promise((resolve) => (open = resolve));
    const scanning = scan(closing.signal);
    // This comes before `scanBarcode` has added its listener, so the check of `closing.aborted`
    // after opening is what ends the scan.
    closing.abort();
    open();
    expect(await (await scanning).code).toBeUndefined();
    expect(camera.stop).toHaveBeenCalledOnce();
  });
});
