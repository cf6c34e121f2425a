/**
 * Loads the browser variant of the device names with made-up values from `expo-device` and
 * `navigator`, and checks what it calls each device.
 */
const device = { modelName: '' as string | null, osName: '' };
jest.mock('expo-device', () => device);

test.each([
  ['Chrome on an Android phone', 'K', 'Android', 5, 'Android', 'Android'],
  ['Safari on an iPad', 'Macintosh', 'Mac OS', 5, 'iPad', 'iPadOS'],
  ['Safari on a Mac', 'Macintosh', 'Mac OS', 0, 'Macintosh', 'Mac OS'],
  ['a laptop', null, 'Windows', 10, 'Windows', 'Windows'],
])('%s is called by its name', (_, modelName, osName, maxTouchPoints, name, system) => {
  Object.assign(device, { modelName, osName });
  Object.assign(globalThis, { navigator: { maxTouchPoints } });
  // The module works out its names once, while it loads, so each row needs a fresh copy.
  jest.resetModules();
  expect(jest.requireActual('./device.web')).toMatchObject({ deviceModel: name, system });
});
