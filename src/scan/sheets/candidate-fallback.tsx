/*
 * Offers the ways on below a list of candidates. A `createTitle` leaves a single button that
 * creates the book; otherwise the buttons depend on whether the service reads photos and whether
 * `onManual` is given.
 */
import { Pressable, View } from 'react-native';

import { useServiceOffers } from '@/sync/service-offers';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface CandidateFallbackProps {
  /**
   * Serves both the create button and the deep search, so the caller must know from its own
   * `createTitle` which one was meant.
   */
  onDeep: () => void;
  /**
   * Leaving it out hides the button for typing.
   */
  onManual?: () => void;
  /** When this is set, the only way on is to add a new book with this title. */
  createTitle?: string | null;
}

/** What to do when none of the candidates is the book. */
export function CandidateFallback({ onDeep, onManual, createTitle }: CandidateFallbackProps) {
  const { lookup: t } = useStrings();
  const { readsPhotos } = useServiceOffers();
  const s = useStyles();
  // Comes before the check of `readsPhotos`, so a book can be created even when the service reads
  // no photos. An empty title counts as none.
  if (createTitle) {
    return (
      <View style={s.block}>
        <FallbackButton label={t.matchCreateTyped(createTitle)} onPress={onDeep} />
      </View>
    );
  }
  // Otherwise the label would stand there without a button.
  if (!readsPhotos && !onManual) return null;
  return (
    <View style={s.block}>
      <Text style={s.label}>{t.matchNotThese}</Text>
      <View style={s.row}>
        {readsPhotos && <FallbackButton label={t.matchDeep} share onPress={onDeep} />}
        {onManual && <FallbackButton label={t.matchManual} share onPress={onManual} />}
      </View>
    </View>
  );
}

/**
 * With `share`, two buttons split the row evenly and a single one fills it.
 */
function FallbackButton(props: { label: string; share?: boolean; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={props.onPress}
      style={({ pressed }) => [s.button, props.share && s.share, pressed && s.pressed]}
    >
      <Text numberOfLines={1} style={s.buttonText}>
        {props.label}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  block: { marginTop: 20, gap: 10 },
  label: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
    textAlign: 'center',
  },
  row: { flexDirection: 'row', gap: 10 },
  button: {
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: Radius.pill,
    borderWidth: 1,
    borderColor: c.hairline,
  },
  share: { flex: 1, paddingHorizontal: 8 },
  pressed: { opacity: 0.7 },
  buttonText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 19, color: c.ink },
}));
