import { isAddress, normalAddress } from './new-address';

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
