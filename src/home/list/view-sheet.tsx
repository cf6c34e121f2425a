/*
 * Shows a bottom sheet with two pages: tiles for order, layout and the handling of sets, and a
 * page of switches for sets that differ from the general choice. The sheet holds only which page
 * is open. Both pages read the view with `useShelfView` and pass each choice straight to the
 * setters of the view settings, so there is nothing to save or undo on closing. Whether a set is
 * an exception is worked out from the current view each time, by the same helper on both pages.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import {
  clearSetOverrides,
  setModeFor,
  setSetMode,
  setSetsDefault,
  setShelfLayout,
  setShelfOrder,
  type ShelfView,
  useShelfView,
} from '@/shelf/view-settings';
import { type UiStrings } from '@/strings';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { FitText } from '@/ui/fit-text';
import { SheetTitle } from '@/ui/sheet-title';
import { Switch } from '@/ui/switch';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type ViewSet } from '../facts/fold';

interface ShelfViewSheetProps {
  visible: boolean;
  /**
   * Called by the back action on the main page only; on the page of switches that action returns
   * to the main page first.
   */
  onClose: () => void;
  /** The sets with a book on the shelf. */
  sets: ViewSet[];
}

/** Where the family says how its shelf is arranged on this device. */
export function ShelfViewSheet({ visible, onClose, sets }: ShelfViewSheetProps) {
  const { common } = useStrings();
  const [picking, setPicking] = useState(false);
  const [wasVisible, setWasVisible] = useState(visible);
  // Opening starts at the main page, even if the sheet was last closed on the page of switches.
  // Setting state during render makes React render again before it shows the old page.
  // `wasVisible` must be updated here as well, or the condition would stay true and the renders
  // would never settle. Closing leaves `picking` alone, so the page doesn't change on the way out.
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) setPicking(false);
  }
  // Shared by the back action and the back swipe. The main page passes no swipe handler, as it has
  // no page to return to.
  const leavePick = () => setPicking(false);
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      onSwipeBack={picking ? leavePick : undefined}
      action={{ label: common.back, icon: 'back', onPress: picking ? leavePick : onClose }}
    >
      {picking ? (
        <PickPage sets={sets} />
      ) : (
        <MainPage sets={sets} onPick={() => setPicking(true)} />
      )}
    </BottomSheet>
  );
}

/** The choices of one setting, in the order in which they are shown. */
type Choices<T extends string> = Record<T, [glyph: GlyphName, label: string]>;

/**
 * The key order matters, because `Tiles` takes its order from Object.keys. `satisfies` makes the
 * compiler reject a missing or unknown value, so a new order, layout or set mode needs its entry
 * here.
 */
const choices = ({ shelfView: t }: UiStrings) => ({
  order: {
    recent: ['schedule', t.orderRecent],
    title: ['sortByAlpha', t.orderTitle],
    shuffle: ['shuffle', t.orderShuffle],
  } satisfies Choices<ShelfView['order']>,
  layout: {
    grid: ['gridView', t.layoutGrid],
    list: ['viewList', t.layoutList],
  } satisfies Choices<ShelfView['layout']>,
  sets: {
    fold: ['libraryBooks', t.setsFold],
    spread: ['viewModule', t.setsSpread],
  } satisfies Choices<ShelfView['sets']>,
});

/** The sets that don't follow the setting for all sets. */
const exceptionsOf = (sets: ViewSet[], view: ShelfView) =>
  sets.filter(({ id }) => setModeFor(view, id) !== view.sets);

/**
 * The part about sets is left out when no set was passed in, since neither the general choice nor
 * the exceptions would have anything to act on.
 */
function MainPage({ sets, onPick }: { sets: ViewSet[]; onPick: () => void }) {
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  const view = useShelfView();
  const { order, layout, sets: modes } = choices(t);
  // Only sets in the `sets` prop are counted. If the general mode is 'fold' and two of five sets
  // are 'spread', these two are the exceptions, and their titles are joined in the row below.
  const exceptions = exceptionsOf(sets, view);
  const { overridesSpread, overridesFold } = t.shelfView;
  // The wording names the opposite of the general mode: under 'fold', the exceptions are the sets
  // that are spread.
  const overrides = view.sets === 'fold' ? overridesSpread : overridesFold;
  return (
    <>
      <SheetTitle>{t.shelfView.title}</SheetTitle>
      <Tiles label={t.shelfView.order} of={order} chosen={view.order} choose={setShelfOrder} />
      <Tiles label={t.shelfView.layout} of={layout} chosen={view.layout} choose={setShelfLayout} />
      {sets.length > 0 && (
        <>
          <Tiles label={t.shelfView.sets} of={modes} chosen={view.sets} choose={setSetsDefault} />
          <Pressable accessibilityRole="button" onPress={onPick} style={s.exceptions}>
            <Text style={s.exceptionsLabel}>{overrides(exceptions.length)}</Text>
            <Text numberOfLines={1} style={s.exceptionsTitles}>
              {exceptions.map((set) => set.title).join(t.common.listSep)}
            </Text>
            <MIcon name="chevronRight" size={18} color={c.chevron} />
          </Pressable>
        </>
      )}
    </>
  );
}

/**
 * A radio group for one setting. `T` ties the three props together, so the tiles of one setting
 * can't be combined with the setter of another.
 */
function Tiles<T extends string>({
  label,
  of,
  chosen,
  choose,
}: {
  label: string;
  of: Choices<T>;
  chosen: T;
  /**
   * Also called when the tile that is already chosen is pressed again.
   */
  choose: (value: T) => void;
}) {
  const c = useColors();
  const s = useStyles();
  return (
    <>
      <Text style={s.section}>{label}</Text>
      <View accessibilityRole="radiogroup" accessibilityLabel={label} style={s.tiles}>
        {(Object.keys(of) as T[]).map((value) => {
          const [glyph, name] = of[value];
          const selected = value === chosen;
          return (
            <Pressable
              key={value}
              accessibilityRole="radio"
              aria-checked={selected}
              accessibilityLabel={name}
              onPress={() => choose(value)}
              style={[s.tile, selected && s.chosen]}
            >
              <MIcon name={glyph} size={22} color={selected ? c.accentText : c.ink3} />
              <FitText size={13} least={0.8} style={[s.tileLabel, selected && s.chosenLabel]}>
                {name}
              </FitText>
            </Pressable>
          );
        })}
      </View>
    </>
  );
}

/**
 * Each switch says whether its set departs from the general mode, not whether it is spread. The
 * meaning of "on" therefore turns around with that mode, and so does the title.
 */
function PickPage({ sets }: { sets: ViewSet[] }) {
  const { shelfView: t } = useStrings();
  const s = useStyles();
  const view = useShelfView();
  // Under 'fold' this is 'spread': switching a set on stores 'spread' for it, and switching it off
  // passes 'fold', the general mode, again.
  const other = view.sets === 'fold' ? 'spread' : 'fold';
  // At zero the button that clears the exceptions is left out.
  const exceptions = exceptionsOf(sets, view).length;
  return (
    <>
      <SheetTitle>{other === 'spread' ? t.pickTitleSpread : t.pickTitleFold}</SheetTitle>
      <View style={s.head}>
        <Text style={s.count}>{t.pickCount(sets.length, exceptions)}</Text>
        {exceptions > 0 && (
          <Pressable accessibilityRole="button" hitSlop={10} onPress={clearSetOverrides}>
            <Text style={s.clear}>{t.clearAll}</Text>
          </Pressable>
        )}
      </View>
      {sets.map((set) => (
        <View key={set.id} style={s.set}>
          <CoverThumb uri={set.cover_url} title={set.title} width={30} radius={4} />
          <View style={s.setTexts}>
            <Text numberOfLines={1} style={s.setTitle}>
              {set.title}
            </Text>
            <Text style={s.count}>{t.inShelf(set.owned)}</Text>
          </View>
          <Switch
            accessibilityLabel={set.title}
            value={setModeFor(view, set.id) === other}
            onValueChange={(on) => setSetMode(set.id, on ? other : view.sets)}
          />
        </View>
      ))}
    </>
  );
}

/**
 * Each tile has a transparent border of full width, so choosing it changes only the color and
 * doesn't shift its content.
 */
const useStyles = themedStyles((c) => ({
  section: {
    fontFamily: Font.semibold,
    fontSize: 12,
    letterSpacing: 0.8,
    color: c.inkMid,
    marginTop: 18,
    marginBottom: 8,
  },
  tiles: { flexDirection: 'row', gap: 10 },
  tile: {
    flex: 1,
    alignItems: 'center',
    gap: 6,
    paddingVertical: 13,
    paddingHorizontal: 3,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  chosen: { borderColor: c.accent },
  tileLabel: {
    alignSelf: 'stretch',
    fontFamily: Font.medium,
    color: c.ink2,
    textAlign: 'center',
  },
  chosenLabel: { fontFamily: Font.semibold, color: c.ink },
  exceptions: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    minHeight: 52,
    marginTop: 10,
    paddingHorizontal: 16,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  exceptionsLabel: { fontFamily: Font.medium, fontSize: 14, color: c.ink },
  exceptionsTitles: {
    flex: 1,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 12,
    color: c.ink3,
  },
  head: { flexDirection: 'row', justifyContent: 'space-between', marginTop: 4, marginBottom: 8 },
  count: { fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
  clear: { fontFamily: Font.semibold, fontSize: 12, color: c.accentText },
  set: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 9,
    borderBottomWidth: 1,
    borderBottomColor: c.line,
  },
  setTexts: { flex: 1, gap: 2 },
  setTitle: { fontFamily: Font.medium, fontSize: 15, color: c.ink },
}));
