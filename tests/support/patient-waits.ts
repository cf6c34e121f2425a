/**
 * A machine that also builds and draws needs more than the one second that a test waits by default.
 * All of the library's entries lead to this module, and tests that draw nothing never load it.
 */
jest.mock('@testing-library/react-native/build/pure', () => {
  const library = jest.requireActual('@testing-library/react-native/build/pure');
  library.configure({ asyncUtilTimeout: 30_000 });
  return library;
});
