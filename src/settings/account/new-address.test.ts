/*
 * Checks which typed addresses are accepted, and which kinds can be changed under a given config.
 */
import { isAddress, normalAddress, takesCodes } from './new-address';

// The input is normalised before it is checked, as in the sheet, so spaces around it and capitals
// do no harm, while a space inside it does.
test.each([
  ['email', ' Mum@Home.org ', true],
  ['email', 'a@b.c', true],
  ['email', 'mum@home', false],
  ['email', 'mum@.org', false],
  ['email', 'mum@home.', false],
  ['email', 'mum@dad@home.org', false],
  ['email', 'mum @home.org', false],
  ['phone', ' 13800000001 ', true],
  ['phone', '12800000001', false],
  ['phone', '1380000000', false],
] as const)('%s "%s" can take a code: %s', (kind, typed, valid) =>
  expect(isAddress(kind, normalAddress(kind, typed))).toBe(valid),
);

test('an address can be changed unless the service, once it has answered, sends no codes there', () => {
  const changeable = (config: Parameters<typeof takesCodes>[1]) =>
    (['email', 'phone'] as const).filter((kind) => takesCodes(kind, config));
  expect(changeable(null)).toEqual(['email', 'phone']);
  // The setting for e-mail is absent here, which counts as off.
  expect(changeable({ sms_enabled: true })).toEqual(['phone']);
});
