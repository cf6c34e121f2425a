/*
 * Follows the page photos still kept on the phone and offers to send those of one book again.
 * `useKeptPages` joins two subscriptions into one state, which the inbox reads once and hands down
 * to its feed entries. `ResendPages` picks out its own book from that state.
 */
import { useEffect, useState } from 'react';
import { ActivityIndicator, Pressable } from 'react-native';

import { notify } from '@/capsule';
import { subscribeAllPageEvidenceDrafts } from '@/jobs/kept-pages';
import { retryPageEvidenceInBackground, subscribePageEvidence } from '@/jobs/page-evidence';
import { useAction } from '@/lib/use-action';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * How many page photos of each book are still on the phone, and the books whose photos are being
 * sent, or read by the service.
 */
export interface KeptPages {
  counts: ReadonlyMap<string, number>;
  sending: readonly string[];
}

export function useKeptPages(): KeptPages {
  const [pages, setPages] = useState<KeptPages>({ counts: new Map(), sending: [] });
  useEffect(() => {
    // Merges into the previous state, because each subscription knows only its own half and would
    // otherwise wipe out the other.
    const tell = (part: Partial<KeptPages>) => setPages((before) => ({ ...before, ...part }));
    const stops = [
      subscribeAllPageEvidenceDrafts((counts) => tell({ counts })),
      subscribePageEvidence((sending) => tell({ sending })),
    ];
    return () => stops.forEach((stop) => stop());
  }, []);
  return pages;
}

/** Offers to send page photos again that haven't reached the service. */
export function ResendPages({ bookId, pages }: { bookId: string; pages: KeptPages }) {
  const s = useStyles();
  const { tintInk } = useColors();
  const t = useStrings().pageEvidence;
  // A book missing from the map has no photos left, which hides the button below.
  const count = pages.counts.get(bookId) ?? 0;
  const busy = pages.sending.includes(bookId);
  const resend = useAction(async () => {
    // A falsy result means that the retry didn't start, so the user gets an error notice that
    // leads to the book.
    if (await retryPageEvidenceInBackground(bookId)) return;
    notify(t.retryGone, { tone: 'error', route: `/book/${bookId}` });
  });
  if (count === 0) return null;
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={t.retryEntry(count)}
      disabled={busy}
      hitSlop={6}
      onPress={resend.run}
      style={s.button}
    >
      {busy ? (
        <ActivityIndicator size="small" color={tintInk} />
      ) : (
        <Text style={s.label}>{t.retryEntry(count)}</Text>
      )}
    </Pressable>
  );
}

/**
 * The least width keeps the pill from shrinking around the spinner. The height of 32 and a
 * `hitSlop` of 6 above and below give a touch area 44 high.
 */
const useStyles = themedStyles((c) => ({
  button: {
    alignSelf: 'flex-start',
    minWidth: 56,
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  label: { fontFamily: Font.semibold, fontSize: 13, color: c.tintInk },
}));
