/*
 * Draws a card that takes one of two shapes, or nothing at all. If the user was the first, it is a
 * tinted panel with the day, the reach and a link; otherwise it is a plain card of up to three
 * parts: who was first, what the family added and how many have helped. Names and photos arrive
 * ready in the props. Both shapes draw the family's chips with the same function.
 */
import { Pressable, View } from 'react-native';

import { Avatar } from '@/ui/avatar';
import { Card } from '@/ui/card';
import { MaybeButton } from '@/ui/maybe-button';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * The kinds of contribution that have a chip, each with its icon. The keys stay literal types,
 * which lets isChipKind narrow a string to them; each key also needs a text in t.chip.
 */
const CHIPS = {
  cover_shared: 'image',
  page_evidence: 'autoStories',
  content_note: 'flag',
  isbn_named: 'barcode',
} as const satisfies Record<string, GlyphName>;

/**
 * Kinds arrive as plain strings, so one may be unknown here. Looking only at own keys keeps
 * inherited names such as toString from passing.
 */
const isChipKind = (kind: string): kind is keyof typeof CHIPS => Object.hasOwn(CHIPS, kind);

/**
 * At most this many faces are drawn, while the text beside them gives the full number: 9 helpers
 * show 4 faces.
 */
const FACES = 4;
/**
 * The size of a face. It is also the corner radius of the ring around it, which is more than half
 * the ring's width and so makes it round.
 */
const FACE = 22;

/** Who had the book evaluated first. */
export interface ContribFirst {
  /**
   * Only 'me' leads to the tinted panel; the other two share the plain card.
   */
  who: 'me' | 'family' | 'other';
  name: string;
  photo: string | null;
  /**
   * The avatar then gets an icon of a person.
   */
  anon: boolean;
  /**
   * Formatted only in the card: as a day on the user's own panel, as a month for anybody else.
   */
  at?: string;
  /** How many families the evaluation has served since. */
  reach?: number;
}

interface ContribCardProps {
  /**
   * Null if nobody is known to have been first; chips and helpers can still fill the card.
   */
  first: ContribFirst | null;
  /** What members of the family have added to the shared catalogue. */
  mine: { kind: string; who: string }[];
  /**
   * Shown from 2 upwards; with fewer, the part about helpers is left out.
   */
  helpers: number;
  /**
   * May be shorter than the number of helpers; a place without a photo shows an icon.
   */
  helperFaces?: string[];
  onLongPressFirst?: () => void;
  /**
   * Called only from the tinted panel, as the plain card has no such link.
   */
  onOpenContrib: () => void;
}

/** Thanks those who have added to what the shared catalogue knows of the book. */
export function ContribCard(props: ContribCardProps) {
  const { first, mine, helpers, helperFaces = [], onLongPressFirst, onOpenContrib } = props;
  const s = useStyles();
  const c = useColors();
  const { contrib: t } = useStrings();
  // For an unknown kind the callback returns an empty array, which flatMap drops, so the entry
  // vanishes and no text is looked up for it. The kind is also the key of the chip, so mine should
  // name each kind once, as Contributors makes sure.
  const chips = mine.flatMap(({ kind, who }) =>
    isChipKind(kind) ? { kind, text: t.chip[kind](who) } : [],
  );
  const drawChips = (onTint: boolean) => (
    <View style={s.chips}>
      {chips.map(({ kind, text }) => (
        <View key={kind} style={[s.chip, onTint && s.chipOnTint]}>
          <MIcon name={CHIPS[kind]} size={14} color={c.accentText} />
          <Text style={s.chipText}>{text}</Text>
        </View>
      ))}
    </View>
  );

  // Stands before the check for an empty card, since the panel is worth showing without any chips.
  // A reach of 0 is turned into false and draws nothing; React Native fails on a bare 0 outside a
  // Text.
  if (first?.who === 'me') {
    return (
      <View style={s.own}>
        <View style={s.row}>
          <View style={s.tile}>
            <MIcon name="barcode" size={24} color={c.onAccent} />
          </View>
          <View style={s.texts}>
            <Text style={[s.small, s.onTint]}>{t.cardTitle}</Text>
            <Text style={s.title}>{t.youFirstTitle}</Text>
            {!!first.at && <Text style={[s.small, s.onTint]}>{t.day(first.at)}</Text>}
          </View>
        </View>
        {!!first.reach && (
          <View style={s.reach}>
            <Text style={s.number}>{first.reach}</Text>
            <Text style={[s.text, s.texts]}>{t.reachUnit}</Text>
          </View>
        )}
        {chips.length > 0 && drawChips(true)}
        <Pressable accessibilityRole="button" hitSlop={6} onPress={onOpenContrib} style={s.row}>
          <Text style={[s.link, s.texts]}>{t.seeFamily}</Text>
          <MIcon name="chevronRight" size={18} color={c.accentText} />
        </Pressable>
      </View>
    );
  }
  const hasHelpers = helpers >= 2;
  // Without a first person, a chip or two helpers, only the title would be left. Entries of
  // unknown kinds don't count here, as they are no longer among the chips.
  if (!first && chips.length === 0 && !hasHelpers) return null;
  // A part draws a border on top only if another stands above it: the chips look for a first
  // person, the helpers for a first person or chips.
  return (
    <Card style={s.card}>
      <View style={s.row}>
        <Text accessibilityRole="header" style={[s.title, s.texts]}>
          {t.cardTitle}
        </Text>
        <Text style={s.small}>{t.cardThanks}</Text>
      </View>
      {first && (
        <MaybeButton delayLongPress={400} onLongPress={onLongPressFirst} style={s.row}>
          <Avatar
            name={first.name}
            photo={first.photo}
            size={44}
            icon={first.anon ? <MIcon name="person" size={24} color={c.ink3} /> : null}
          />
          <View style={s.texts}>
            <Text numberOfLines={1} style={s.name}>
              {first.name}
            </Text>
            <Text style={s.small}>{t.firstSub(first.at ? t.month(first.at) : '')}</Text>
          </View>
        </MaybeButton>
      )}
      {chips.length > 0 && (
        <View style={[s.part, !!first && s.line]}>
          <Text style={s.small}>{t.familyDid}</Text>
          {drawChips(false)}
        </View>
      )}
      {hasHelpers && (
        <View style={[s.part, s.row, (!!first || chips.length > 0) && s.line]}>
          <View style={s.faces}>
            {Array.from({ length: Math.min(helpers, FACES) }, (_, at) => (
              <View key={at} style={[s.face, at > 0 && s.overlapping]}>
                <Avatar
                  name=""
                  size={FACE}
                  photo={helperFaces[at]}
                  icon={helperFaces[at] ? null : <MIcon name="person" size={13} color={c.ink3} />}
                />
              </View>
            ))}
          </View>
          <Text style={[s.text, s.texts]}>{t.helpers(helpers)}</Text>
        </View>
      )}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { gap: 14 },
  own: { gap: 14, padding: 18, borderRadius: Radius.card, backgroundColor: c.tint },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, gap: 1 },
  tile: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: c.accent,
  },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  name: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  text: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
  small: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  onTint: { color: c.inkMid },
  reach: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 10,
    paddingHorizontal: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  number: { fontFamily: Font.bold, fontSize: 24, lineHeight: 32, color: c.accentText },
  link: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 19, color: c.accentText },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingVertical: 5,
    paddingHorizontal: 10,
    borderRadius: 9,
    backgroundColor: c.chipSoft,
  },
  chipOnTint: { backgroundColor: c.surface },
  chipText: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.ink2 },
  part: { gap: 8 },
  line: { paddingTop: 14, borderTopWidth: 1, borderTopColor: c.line },
  faces: { flexDirection: 'row' },
  face: { borderRadius: FACE, borderWidth: 1.5, borderColor: c.surface },
  overlapping: { marginLeft: -8 },
}));
