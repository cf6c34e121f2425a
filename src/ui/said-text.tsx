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
 * iPhones say neither alerts nor live regions by themselves, and Android says only what changes in
 * a region that was there before.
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
