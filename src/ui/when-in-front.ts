export interface Navigation {
  isFocused: () => boolean;
  addListener: (event: 'focus', listener: () => void) => () => void;
}

/**
 * Calls `act` once the page is in front. Going back while another page lies over it would close
 * that one instead.
 */
export function whenInFront(navigation: Navigation, act: () => void): void {
  if (navigation.isFocused()) return act();
  const stop = navigation.addListener('focus', () => {
    stop();
    act();
  });
}
