/*
 * Draws a page with a back button, a short text, a sample book and a button to sign in. The sample
 * is loaded after the first draw, and its card is left out as long as there is no book to show. A
 * tap on the card replaces this page, so that going back from the book doesn't lead here again.
 * The sign-in page is pushed on top instead, so that a guest who changes their mind comes back to
 * this one.
 */
import { type Href, router } from 'expo-router';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { demoSampleBookId } from '@/api/demo';
import { useLoad } from '@/lib/use-load';
import { getBook } from '@/store/books';
import { BackButton } from '@/ui/back-button';
import { CapsuleButton, FloatingCapsule } from '@/ui/capsule';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconChevronRight } from '@/ui/icons';
import { leavePage } from '@/ui/leave-page';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** Stands in the camera's place for guests, and shows them what a scan would tell about a book. */
export function GuestWall() {
  const s = useStyles();
  const c = useColors();
  // The page pads itself by the inset plus 10, which keeps the back button clear of the status
  // bar: an inset of 47 gives 57.
  const { top } = useSafeAreaInsets();
  const { guest: t } = useStrings();
  // Two steps, since the id has to be known before the book can be read from the store. Without an
  // id the store isn't asked, and the null hides the card just as an unfinished load does.
  const { data: sample } = useLoad(async () => {
    const id = await demoSampleBookId();
    return id ? getBook(id) : null;
  });
  return (
    <View style={[s.page, { paddingTop: top + 10 }]}>
      <View style={s.column}>
        <BackButton onPress={leavePage} />
        <View style={s.middle}>
          <Text accessibilityRole="header" style={s.title}>
            {t.wallScanTitle}
          </Text>
          <Text style={s.body}>{t.wallScanBody}</Text>
          {sample && (
            <Pressable
              accessibilityRole="button"
              onPress={() => router.replace(`/book/${sample.id}` as Href)}
              style={s.sample}
            >
              <CoverThumb uri={sample.cover_url} title={sample.title} width={52} radius={6} />
              <View style={s.sampleText}>
                <Text style={s.tag}>{t.wallSampleLabel}</Text>
                <Text numberOfLines={1} style={s.sampleTitle}>
                  {sample.title}
                </Text>
              </View>
              <IconChevronRight size={18} color={c.chevron} />
            </Pressable>
          )}
        </View>
      </View>
      <FloatingCapsule>
        <CapsuleButton
          tone="accent"
          icon="check"
          label={t.signIn}
          onPress={() => router.push('/login')}
        />
      </FloatingCapsule>
    </View>
  );
}

/**
 * The bottom padding of 120 in `middle` lifts the centred content by 60, away from the floating
 * button. `sampleText` takes the width that the cover and the arrow leave over, so a long title is
 * cut to its one line and doesn't push the arrow out.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  column: { ...Column, flex: 1 },
  middle: { flex: 1, justifyContent: 'center', gap: 12, paddingBottom: 120 },
  title: { fontFamily: Font.bold, fontSize: 24, lineHeight: 32, color: c.ink, textAlign: 'center' },
  body: {
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 23,
    color: c.ink2,
    textAlign: 'center',
  },
  sample: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    marginTop: 16,
    padding: 14,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  sampleText: { flex: 1, gap: 3 },
  tag: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 17, color: c.accentText },
  sampleTitle: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 23, color: c.ink },
}));
