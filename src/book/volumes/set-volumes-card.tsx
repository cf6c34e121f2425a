/*
 * Draws a set's volumes as a card, with `planSetVolumes` deciding what is shown. A short set gets
 * a plain list of rows. A folded one gets a count of the volumes read, a bar with a segment for
 * each volume, the previewed rows and a button to see all. The card leaves opening and shelving to
 * its callbacks, but its switch for the shelf's view reads and writes the view settings directly.
 */
import { type ReactNode } from 'react';
import { Pressable, type StyleProp, View, type ViewStyle } from 'react-native';

import { setModeFor, setSetMode, useShelfView } from '@/shelf/view-settings';
import { Card } from '@/ui/card';
import { Switch } from '@/ui/switch';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { planSetVolumes, type VolumeItem, type VolumeStats } from './plan-volumes';
import { VolRow } from './vol-row';

/** With more segments than this, the bar draws them closer together. */
const MANY = 30;

/**
 * Leaving out an optional prop removes its part of the card: no `onShelve` means that the rows get
 * no shelving tap, and an empty `spreadFor` means no switch.
 */
interface SetVolumesCardProps {
  style?: StyleProp<ViewStyle>;
  title: string;
  headerRight?: ReactNode;
  /**
   * Must be in the order of the set. The bar draws its segments in this order, and the plan looks
   * for the next volume by position after the one read last.
   */
  items: VolumeItem[];
  /**
   * Keyed by volume id. An entry alone colours the volume's segment as read, even if the volume is
   * only begun or is missing from the shelf.
   */
  stats: VolumeStats;
  /**
   * Appears only when `items` is empty. The header and `extra` are drawn all the same, so an empty
   * set can still offer a way to fill it.
   */
  emptyText: string;
  /** Below the volumes. */
  extra?: ReactNode;
  onOpen: (id: string) => void;
  /** Missing when the user may not put books on the shelf. */
  onShelve?: (id: string) => void;
  /**
   * Its button exists only in a folded card, since a short one already shows all its volumes.
   */
  onSeeAll: () => void;
  /** Shows a switch for this set: whether the shelf draws it as one card or book by book. */
  spreadFor?: string | null;
}

/** A set's volumes. Of a long list, the card shows only those that matter most at the moment. */
export function SetVolumesCard(props: SetVolumesCardProps) {
  const { style, title, headerRight, items, stats, emptyText, extra } = props;
  const { onOpen, onShelve, onSeeAll, spreadFor } = props;
  const s = useStyles();
  const { chevron } = useColors();
  const t = useStrings();
  // Six volumes give six rows and neither bar nor button. Ten give four rows, a bar with ten
  // segments and a button that counts ten. The gap in the bar shrinks from 2 to 1 at the 31st
  // volume.
  const plan = planSetVolumes(items, stats);
  // The mark for the next volume is tied to folding too, so in a short list no row carries it.
  // `plan.next` is compared by identity, which works because the preview holds the very objects
  // from `items`.
  return (
    <Card style={[s.card, style]}>
      <View style={s.head}>
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
        {headerRight}
      </View>
      {items.length === 0 && <Text style={s.empty}>{emptyText}</Text>}
      {plan.folded && (
        <View style={s.progress}>
          <View style={s.counts}>
            <Text style={s.count}>
              {plan.readCount}
              <Text style={s.countOf}>{t.setVolumesReadOf(items.length)}</Text>
            </Text>
            {plan.awayCount > 0 && (
              <Text style={s.away}>{t.setVolumesAwayCount(plan.awayCount)}</Text>
            )}
          </View>
          <View style={[s.bar, { gap: items.length > MANY ? 1 : 2 }]}>
            {items.map(({ id, missing }) => (
              <View
                key={id}
                style={[s.segment, stats.has(id) ? s.readSegment : missing && s.missingSegment]}
              />
            ))}
          </View>
        </View>
      )}
      {plan.preview.map((item, at) => (
        <VolRow
          key={item.id}
          it={item}
          first={at === 0}
          stats={stats}
          isNext={plan.folded && item === plan.next}
          inProgress={plan.inProgress(item)}
          onPress={() => onOpen(item.id)}
          onShelve={onShelve && (() => onShelve(item.id))}
        />
      ))}
      {extra}
      {plan.folded && (
        <Pressable accessibilityRole="button" onPress={onSeeAll} style={[s.wide, s.line]}>
          <Text style={s.all}>{t.setVolumesSeeAll(items.length)}</Text>
          <MIcon name="chevronRight" size={18} color={chevron} />
        </Pressable>
      )}
      {spreadFor && <SpreadSwitch setId={spreadFor} />}
    </Card>
  );
}

/** Whether the shelf shows the set as one card or book by book. */
function SpreadSwitch({ setId }: { setId: string }) {
  const s = useStyles();
  const { ink3 } = useColors();
  const { shelfView: t } = useStrings();
  // Holds the general mode in `sets` and the exceptions for single sets in `overrides`. The switch
  // shows the mode that `setModeFor` works out for this set.
  const view = useShelfView();
  // Describes the general mode, not this set's own. The note with it appears only if the set has
  // an override, and its link sets this set to the general mode.
  const others = view.sets === 'fold' ? t.detailOthersFold : t.detailOthersSpread;
  return (
    <View style={s.line}>
      <View style={s.wide}>
        <MIcon name="gridView" size={18} color={ink3} />
        <Text style={s.spread}>{t.detailSwitch}</Text>
        <Switch
          accessibilityLabel={t.detailSwitch}
          value={setModeFor(view, setId) === 'spread'}
          onValueChange={(on) => setSetMode(setId, on ? 'spread' : 'fold')}
        />
      </View>
      {view.overrides[setId] && (
        <Text style={s.note}>
          {`${others} `}
          <Text
            accessibilityRole="button"
            style={s.match}
            onPress={() => setSetMode(setId, view.sets)}
          >
            {t.detailMatch}
          </Text>
        </Text>
      )}
    </View>
  );
}

/**
 * The segments share the bar's width equally through `flex: 1`, whatever their number. A missing
 * volume that nobody has read is an outline without a fill, so it differs from an unread one by
 * more than its colour.
 */
const useStyles = themedStyles((c) => ({
  card: { paddingBottom: 8 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: 6 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  empty: {
    paddingBottom: 10,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 20,
    color: c.ink3,
  },
  progress: { gap: 8, marginBottom: 6 },
  counts: { flexDirection: 'row', alignItems: 'baseline' },
  count: { flex: 1, fontFamily: Font.bold, fontSize: 24, lineHeight: 32, color: c.ink },
  countOf: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  away: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  bar: { height: 8, flexDirection: 'row' },
  segment: { flex: 1, borderRadius: 2, backgroundColor: c.track },
  readSegment: { backgroundColor: c.accent },
  missingSegment: { borderWidth: 1, borderColor: c.dotOff, backgroundColor: 'transparent' },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  wide: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 10 },
  all: { flex: 1, fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accentText },
  spread: { flex: 1, fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  note: {
    marginBottom: 10,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
  },
  match: { fontFamily: Font.semibold, color: c.accentText },
}));
