/*
 * Turns the parameters of a shared link into the page of one book. `isbn` and `v` go to a lookup,
 * and when that yields a book id, an effect replaces this screen with the book's page. Until then
 * a spinner is shown. A malformed ISBN, a failed lookup or an unknown book each lead to a message
 * with a retry button, and the unknown book can also offer a search by title.
 */
import { type Href, router, useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { errorText } from '@/api/errors';
import { nameSearchRoute } from '@/jobs/name-scanned-book';
import { useLoad } from '@/lib/use-load';
import { BackButton } from '@/ui/back-button';
import { leavePage } from '@/ui/leave-page';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { findLinkedBook } from './linked-book';

/**
 * Tests the form only, not the check digit: 13 digits without hyphens, starting with 978 or 979.
 * So 9783161484100 passes, while 978-3-16-148410-0 is treated as a bad link.
 */
const ISBN = /^97[89]\d{10}$/;

/** Opens the book that a shared link names. */
export function OpenBookScreen() {
  const { isbn = '', v } = useLocalSearchParams<{ isbn?: string; v?: string }>();
  const { openBook: t, byHand } = useStrings();
  const { isChild } = useMyAccess();
  const s = useStyles();
  const { accentText } = useColors();
  const insets = useSafeAreaInsets();
  const isLink = ISBN.test(isbn);
  // A malformed ISBN gives null without a lookup. The second argument contains both parameters, so
  // two links that differ only in `v` also differ here.
  const found = useLoad(async () => (isLink ? findLinkedBook(isbn, v) : null), `${isbn}:${v}`);
  const id = found.data;
  useEffect(() => {
    // Replaces instead of pushing, so that going back from the book doesn't land on this screen,
    // which would have nothing left to show but its spinner.
    if (id) router.replace({ pathname: '/book/[id]', params: { id, via: 'share' } });
  }, [id]);

  // Gives the message to show, or null for the spinner. The order matters: a bad link also loads
  // null, so it must be caught before the last line calls it an unknown book. An `id` still counts
  // as loading, because the effect leaves the screen only after this render.
  const failureText = () => {
    if (!isLink) return t.badLink;
    if (found.loading || id) return null;
    if (found.error) return errorText(found.error);
    return isChild ? byHand.unknownForChild : t.notFound;
  };
  // With a valid link, no error and a message that isn't null, the one case left is a book that
  // wasn't found. `canType` relies on this.
  const failure = failureText();
  // The service may not know the book that somebody has shared. Then the user can type its title.
  const canType = isLink && !isChild && failure !== null && !found.error;
  // When the title search is offered, it takes the filled look and retry becomes the plain second
  // button. Otherwise retry stands alone and stays filled.
  return (
    <View style={[s.page, { paddingTop: insets.top + 12 }]}>
      <View style={s.bar}>
        <BackButton onPress={leavePage} />
      </View>
      <View style={s.content}>
        {failure === null ? (
          <>
            <ActivityIndicator size="large" color={accentText} />
            <Text style={s.text}>{t.loading}</Text>
          </>
        ) : (
          <>
            <Text accessibilityRole="header" style={s.title}>
              {t.failedTitle}
            </Text>
            <Text accessibilityRole="alert" style={s.text}>
              {failure}
            </Text>
            {canType && (
              <Pressable
                accessibilityRole="button"
                onPress={() => router.replace(nameSearchRoute({ scanIsbn: isbn }) as Href)}
                style={s.button}
              >
                <Text style={s.label}>{byHand.type}</Text>
              </Pressable>
            )}
            <Pressable
              accessibilityRole="button"
              onPress={found.reload}
              style={[s.button, canType && s.second]}
            >
              <Text style={[s.label, canType && s.secondLabel]}>{t.retry}</Text>
            </Pressable>
          </>
        )}
      </View>
    </View>
  );
}

/**
 * `second` and `secondLabel` are laid over `button` and `label` in a style array, where later
 * entries win, so they hold only the differences.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  bar: { ...Column, paddingHorizontal: 18 },
  content: {
    ...Column,
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    paddingHorizontal: 18,
    paddingBottom: 90,
  },
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  text: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 14.5,
    lineHeight: 21,
    color: c.ink3,
  },
  button: {
    minHeight: 44,
    justifyContent: 'center',
    marginTop: 8,
    paddingHorizontal: 24,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  label: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.onAccent },
  second: { marginTop: 0, backgroundColor: 'transparent' },
  secondLabel: { color: c.accentText },
}));
