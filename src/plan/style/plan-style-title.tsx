/*
 * Shows the page title and, where the user may switch, turns it into a button that opens a menu
 * with the two plan styles. Opening it measures the button in the window, and the result places
 * the menu below the title. A choice goes up through `onPick`; the new style comes back down as
 * `current`, so nothing here stores it. The dot beside the title follows a mark per child in the
 * key-value store, which is written when the menu is opened.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { Pressable, useWindowDimensions, View } from 'react-native';

import { type Goals } from '@/store/goals';
import { FadeLayer } from '@/ui/fade-layer';
import { boldSizeToFit } from '@/ui/fit-text';
import { useHeaderRoom } from '@/ui/header-room';
import { MIcon } from '@/ui/symbols';
import { TapAway } from '@/ui/tap-away';
import { Text } from '@/ui/text';
import { Font, Radius, Space, themedStyles, useColors } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { isPlanStyleSeen, markPlanStyleSeen } from './style-seen';

export type PlanStyle = NonNullable<Goals['plan_style']>;

interface PlanStyleTitleProps {
  title: string;
  current: PlanStyle;
  canSwitch: boolean;
  /**
   * True when the child is old enough for the plan for reading alone. A dot says so until somebody
   * has found out that there are two plans.
   */
  nudge: boolean;
  /**
   * With null no mark is read or written, and so no dot appears.
   */
  childId: string | null;
  /** True for a guest, whose badge leaves less room for the title. It may then take two lines. */
  isSqueezed: boolean;
  /**
   * Called only with a style other than `current`; choosing the current one just closes the menu.
   */
  onPick: (style: PlanStyle) => void;
}

/**
 * Window coordinates of the title button: its left edge and its lower edge.
 */
interface Anchor {
  x: number;
  bottom: number;
}

/** The room for the arrow and the dot beside the title. */
const BESIDE = 42;
/**
 * Two lines hold this many times the text of one. It is less than 2, because a word that doesn't
 * fit on the first line any more leaves that line's end empty.
 */
const TWO_LINES = 1.5;

/** The page's title, under which the kind of plan is chosen. */
export function PlanStyleTitle(props: PlanStyleTitleProps) {
  const { title, current, canSwitch, nudge, childId, isSqueezed, onPick } = props;
  const s = useStyles();
  const { ink3 } = useColors();
  const { school: t } = useStrings().planPage;
  const trigger = useRef<View>(null);
  const [open, setOpen] = useState(false);
  const [anchor, setAnchor] = useState<Anchor | null>(null);
  const { width } = useWindowDimensions();
  // The title moves when the window changes its size, as when a tablet is turned.
  useEffect(() => {
    // Measuring on opening as well as on a new width keeps the menu from using the place of an
    // earlier opening. The answer comes through a callback, so the menu may be drawn once with the
    // old anchor or with none.
    if (open) measure(trigger, setAnchor);
  }, [open, width]);
  // Passing null switches the dot off for users who can't switch and for children who are too
  // young.
  const { unseen, see } = useUnseen(canSwitch && nudge ? childId : null, current);
  // What the arrow and the dot take is 22 + 8 and two gaps of 4, which is 38 of the 42 in
  // `BESIDE`.
  const room = useColumn().width - 2 * Space.page - useHeaderRoom() - BESIDE;
  // A squeezed title is fitted to one and a half times the room: 200 counts as 300. Its two lines
  // of 18 are as high as the single line of 36, so the header keeps its height.
  const fontSize = isSqueezed
    ? boldSizeToFit(title, TWO_LINES * room, 16, 0.7)
    : boldSizeToFit(title, room, 26, 0.7);
  const heading = (
    <Text
      accessibilityRole="header"
      numberOfLines={isSqueezed ? 2 : 1}
      style={[s.title, isSqueezed && s.squeezed, { fontSize }]}
    >
      {title}
    </Text>
  );
  // Comes after all hooks, so that their order stays the same when `canSwitch` changes.
  if (!canSwitch) return heading;
  return (
    <>
      <Pressable
        ref={trigger}
        accessibilityRole="button"
        accessibilityLabel={t.styleMenuA11y(title)}
        aria-expanded={open}
        hitSlop={6}
        onPress={() => {
          // Opening the menu is what counts as finding out about the two plans, whether or not
          // another one is then chosen.
          see();
          setOpen(true);
        }}
        style={s.trigger}
      >
        {heading}
        <View style={open && s.turned}>
          <MIcon name="expandMore" size={22} color={ink3} />
        </View>
        {unseen && <View style={s.dot} />}
      </Pressable>
      <StyleMenu
        visible={open}
        anchor={anchor}
        current={current}
        onClose={() => setOpen(false)}
        onPick={(style) => {
          setOpen(false);
          if (style !== current) onPick(style);
        }}
      />
    </>
  );
}

/**
 * Does nothing while the button isn't mounted. A `y` that is no finite number is dropped, and the
 * anchor found before stays in use.
 */
function measure(of: RefObject<View | null>, found: (anchor: Anchor) => void): void {
  of.current?.measureInWindow((x, y, _, height) => {
    if (Number.isFinite(y)) found({ x, bottom: y + height });
  });
}

/**
 * Tells whether the dot is due, and gives a `see` that removes it.
 */
function useUnseen(childId: string | null, current: PlanStyle) {
  // Kept by child id, so an answer for one child never counts for another. A missing entry means
  // that the store hasn't answered yet.
  const [seen, setSeen] = useState<Record<string, boolean>>({});
  useEffect(() => {
    if (!childId) return;
    // Cleared by the cleanup below, so that a late answer to an outdated read can't overwrite a
    // newer one.
    let newest = true;
    isPlanStyleSeen(childId).then(
      (is) => newest && setSeen((was) => ({ ...was, [childId]: is })),
      () => undefined,
    );
    return () => {
      newest = false;
    };
  }, [childId, current]);
  // Compares with `false` on purpose: before the answer, and after a failed read, the entry is
  // undefined and the dot stays away instead of flashing up.
  const unseen = !!childId && seen[childId] === false;
  return {
    unseen,
    see() {
      if (!unseen) return;
      // The dot goes at once, without waiting for the store. `unseen` being true also proves that
      // `childId` isn't null here.
      setSeen({ ...seen, [childId]: true });
      void markPlanStyleSeen(childId);
    },
  };
}

interface StyleMenuProps {
  visible: boolean;
  anchor: Anchor | null;
  current: PlanStyle;
  onClose: () => void;
  onPick: (style: PlanStyle) => void;
}

const EDGE = 12;
const WIDEST = 330;

/**
 * Below the title, wherever that stands. The window may get narrower while the menu is open, so the
 * menu keeps away from its right edge.
 */
const menuPlace = (anchor: Anchor | null, windowWidth: number) => {
  // With a window of 390 and a title at 20, `left` is min(16, 48) = 16 and the width stays 330.
  // With a window of 320, min(16, -22) is raised to 12 and the width shrinks to 296. Without an
  // anchor, 16 and 100 stand in for the title's place.
  const left = Math.max(EDGE, Math.min((anchor?.x ?? 16) - 4, windowWidth - WIDEST - EDGE));
  return {
    top: (anchor?.bottom ?? 100) + 6,
    left,
    width: Math.min(WIDEST, windowWidth - left - EDGE),
  };
};

function StyleMenu({ visible, anchor, current, onClose, onPick }: StyleMenuProps) {
  const s = useStyles();
  const c = useColors();
  const { school: t } = useStrings().planPage;
  // Computed on every render from the live window width, so the menu still fits before the title
  // has been measured again.
  const place = menuPlace(anchor, useWindowDimensions().width);
  const styles: { style: PlanStyle; name: string; age: string; text: string; goal: string }[] = [
    {
      style: 'weekly',
      name: t.styleWeekly,
      age: t.styleWeeklyAge,
      text: t.styleWeeklyDesc,
      goal: t.styleWeeklyGoal,
    },
    {
      style: 'school',
      name: t.styleSchool,
      age: t.styleSchoolAge,
      text: t.styleSchoolDesc,
      goal: t.styleSchoolGoal,
    },
  ];
  return (
    <FadeLayer visible={visible} onBack={onClose} color={c.scrim}>
      <TapAway onPress={onClose} />
      <View accessibilityRole="radiogroup" style={[s.menu, place]}>
        {styles.map(({ style, name, age, text, goal }) => {
          // The check mark and the tint follow the `current` prop, so a tap on another row doesn't
          // move them until the parent passes the new style.
          const chosen = style === current;
          return (
            <Pressable
              key={style}
              accessibilityRole="radio"
              aria-checked={chosen}
              onPress={() => onPick(style)}
              style={[s.row, chosen && s.chosen]}
            >
              <View style={s.texts}>
                <View style={s.nameRow}>
                  <Text style={s.name}>{name}</Text>
                  <Text style={s.age}>{age}</Text>
                </View>
                <Text style={s.text}>{text}</Text>
                <Text style={s.goal}>{goal}</Text>
              </View>
              {chosen && <MIcon name="check" size={20} color={c.accentText} />}
            </Pressable>
          );
        })}
        <Text style={s.foot}>{t.styleMenuFoot}</Text>
      </View>
    </FadeLayer>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  trigger: {
    maxWidth: '100%',
    minHeight: 36,
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
  },
  title: { flexShrink: 1, fontFamily: Font.bold, lineHeight: 36, color: c.ink },
  squeezed: { lineHeight: 18 },
  turned: { transform: [{ rotate: '180deg' }] },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: c.accent },
  menu: {
    position: 'absolute',
    gap: 6,
    padding: 8,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.nav,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: Radius.inner,
  },
  chosen: { backgroundColor: c.tintSoft },
  texts: { flex: 1, gap: 3 },
  nameRow: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  name: { fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.ink },
  age: {
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.chipSoft,
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.inkMid,
  },
  text: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
  goal: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  foot: {
    paddingHorizontal: 12,
    paddingTop: 2,
    paddingBottom: 6,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
}));
