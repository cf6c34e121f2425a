/**
 * On a busy machine, a page may need more than the one second that the testing library waits by
 * default. The time is set as soon as a test loads the library, from whichever of its entries. Tests
 * that draw nothing don't load it at all.
 */
jest.mock('@testing-library/react-native/build/pure', () => {
  const library = jest.requireActual('@testing-library/react-native/build/pure');
  library.configure({ asyncUtilTimeout: 30_000 });
  return library;
});
