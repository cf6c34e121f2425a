interface Navigation {
  isFocused: () => boolean;
  addListener: (event: 'focus', listener: () => void) => () => void;
}

/** Going back while another page lies on top would close that one. */
export function whenInFront(navigation: Navigation, act: () => void): void {
  if (navigation.isFocused()) return act();
  const stop = navigation.addListener('focus', () => {
    stop();
    act();
  });
}
