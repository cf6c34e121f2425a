/*
 * Ties the search box, its stored history and the panel of earlier searches together. Focus drives
 * it: gaining it loads the history, losing it records the text, and each answer from the store
 * replaces `history`.
 */
import { useEffect, useRef, useState } from 'react';
import { Keyboard, type TextInput } from 'react-native';
import { Easing, useSharedValue, withTiming } from 'react-native-reanimated';

import { useBackButton } from '@/ui/use-back-button';

import {
  addSearchHistory,
  clearSearchHistory,
  loadSearchHistory,
  removeSearchHistory,
} from './search-history';

const easing = Easing.out(Easing.cubic);

/** The search box of the shelf, and what was searched before. */
export function useSearch() {
  const [query, setQuery] = useState('');
  const [focused, setFocused] = useState(false);
  const [history, setHistory] = useState<string[]>([]);
  const ref = useRef<TextInput>(null);
  /** 1 while the box has the whole row for itself. */
  const collapse = useSharedValue(0);

  const blur = () => ref.current?.blur();
  const record = (text = query) => {
    // Blank text is skipped, so leaving an empty box records nothing.
    if (text.trim()) void addSearchHistory(text).then(setHistory);
  };
  const focus = (now: boolean) => {
    setFocused(now);
    collapse.set(withTiming(now ? 1 : 0, { duration: now ? 280 : 240, easing }));
    if (now) void loadSearchHistory().then(setHistory);
    else record();
  };
  useBackButton(focused, blur);

  useEffect(() => {
    void loadSearchHistory().then(setHistory);
    // On Android an input can keep its focus after the keyboard is hidden, which would leave the
    // box open.
    const hidden = Keyboard.addListener('keyboardDidHide', () => ref.current?.blur());
    return () => hidden.remove();
  }, []);

  return {
    query,
    setQuery,
    focused,
    collapse,
    blur,
    record,
    input: {
      ref,
      value: query,
      onChangeText: setQuery,
      onFocus: () => focus(true),
      onBlur: () => focus(false),
      // Wrapped so that the submit event is not passed to `record` as its text.
      onSubmitEditing: () => record(),
    },
    /** The earlier searches to choose from, while the search box is in use and empty. */
    panel:
      focused && !query.trim() && history.length > 0
        ? {
            items: history,
            onPick(entry: string) {
              setQuery(entry);
              // Passes the entry along, since `query` still has its old value until the next
              // render. If the blur records it again, it merely stays in front.
              record(entry);
              blur();
            },
            onRemove: (entry: string) => void removeSearchHistory(entry).then(setHistory),
            onClear() {
              // Emptying the state first hides the panel without waiting for the store.
              setHistory([]);
              void clearSearchHistory();
            },
            onDismiss: blur,
          }
        : null,
  };
}

export type Search = ReturnType<typeof useSearch>;
