/*
 * Checks the tablet rule on a table of screens, then a `DeviceUtil` in a browser, driven by the
 * window's size and its events. Each row of the table overrides only what differs from an ordinary
 * phone.
 */
import { DeviceUtil, isTabletScreen } from './device-util';

const phone = { model: '', userAgent: 'Linux; Android 14; Mobile', width: 414, height: 736 };

// The model has to lie within a listed code, not the other way round: 'T387W' is part of
// 'SM-T387W', but 'SM-T350' is longer than the listed 'T350'.
it.each([
  ['a phone', {}, false],
  ['a large phone', { width: 430, height: 932 }, false],
  ['a wide screen on its side', { width: 1024, height: 768 }, true],
  ['a small tablet by its code', { model: 't350' }, true],
  ['a part of a code', { model: 'T387W' }, true],
  ['more than a code', { model: 'SM-T350' }, false],
  ['a small iPad', { model: 'iPad14,1', userAgent: 'Macintosh', width: 744, height: 1133 }, true],
  ['an Android tablet', { userAgent: 'Linux; Android 14' }, true],
])('%s', (_, screen, tablet) => expect(isTabletScreen({ ...phone, ...screen })).toBe(tablet));

describe('in a browser', () => {
  const resize = (width: number, height: number) => {
    Object.assign(window, { innerWidth: width, innerHeight: height });
    window.dispatchEvent(new Event('resize'));
  };

  it('follows the window and the connection', async () => {
    const device = new DeviceUtil();
    const seen: boolean[] = [];
    // `start` sets the state without reporting a change, so only the two later events are seen.
    device.connectionChanges.subscribe(({ online }) => seen.push(online));
    resize(1024, 700);
    await device.start();

    expect(device.isTablet()).toBe(false);
    expect([device.getDeviceWidth(true), device.getDeviceWidth(false), device.getDeviceHeight(true)]).toEqual([
      700, 1024, 1024,
    ]);
    // The shorter side is 800 now, which would make a tablet, but the answer given at 700 stays.
    resize(800, 1200);
    expect([device.screenOrientationPortrait(), device.getDeviceWidth(true), device.isTablet()]).toEqual([
      true,
      800,
      false,
    ]);

    window.dispatchEvent(new Event('offline'));
    expect(device.isOnline()).toBe(false);
    // Nothing tells the type of this connection.
    window.dispatchEvent(new Event('online'));
    expect([device.isOnline(), ...seen]).toEqual([true, false, true]);
  });
});
