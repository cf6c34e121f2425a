import { NavigationContext } from 'expo-router/react-navigation';
import { Children, isValidElement, type ReactNode, use, useEffect } from 'react';
import { Text, type TextProps } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { announce } from '@/platform/announce';

const wordsOf = (node: ReactNode): string =>
  Children.toArray(node)
    .map((part) =>
      isValidElement<{ children?: ReactNode }>(part) ? wordsOf(part.props.children) : part,
    )
    .join('');

/**
 * Screen readers say this text when it appears or changes. For alerts and live regions, iPhones
 * don't do so by themselves, and Android only if the region was there before.
 */
export function SaidText({ accessibilityLiveRegion: _, ...props }: TextProps) {
  const navigation = use(NavigationContext);
  const words = wordsOf(props.children);
  const say = useHandler((text: string) => {
    if (text && (navigation?.isFocused() ?? true)) announce(text);
  });
  useEffect(() => say(words), [words, say]);
  return <Text {...props} />;
}
