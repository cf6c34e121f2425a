/*
 * Shows the bar above a reading: the back button, a pill with the current child's name, and the
 * two sheets that the pills open. The child and the list of children come from the session, and a
 * choice goes back there through `chooseChild`. Whether the picker is open is kept here, whereas
 * the parent holds the state of the sheet for a new child. Both sheets stay mounted and are shown
 * or hidden by their props.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { refreshAccess } from '@/api/access';
import { formatAge } from '@/api/current-child';
import { ChildEditSheet } from '@/family/child/child-edit-sheet';
import { asChosen } from '@/platform/as-chosen';
import { type Child } from '@/store/children';
import { sync } from '@/sync';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconCheck, IconChevronDown, IconChevronLeft } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Column, Font, ON_DARK, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';

import { useSession } from './session';

interface TopBarProps {
  onBack: () => void;
  /**
   * Held by the parent, so that the sheet for a new child can also be opened from outside the bar.
   */
  addingChild: boolean;
  setAddingChild: (adding: boolean) => void;
}

/** The way back, and whom the reading is for. */
export function TopBar({ onBack, addingChild, setAddingChild }: TopBarProps) {
  const s = useStyles();
  const { t, access, children, child, load, chooseChild } = useSession();
  const [choosing, setChoosing] = useState(false);
  // An empty list means that there are no children only once the data has loaded. Without that
  // check the pill would flash up during loading. Only a manager gets to add a child.
  const addsChild = load.data !== undefined && children.length === 0 && access.isManager;
  // With a single child there is nothing to choose, so the pill becomes a plain label: disabled,
  // without the button role and without the arrow.
  const isOne = children.length === 1;
  return (
    <View style={s.bar}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t.common.back}
        hitSlop={8}
        onPress={onBack}
        style={s.back}
      >
        <IconChevronLeft size={20} color={WHITE} />
      </Pressable>
      {child && (
        <Pressable
          accessibilityRole={isOne ? undefined : 'button'}
          disabled={isOne}
          hitSlop={6}
          onPress={() => setChoosing(true)}
          style={s.pill}
        >
          <Text numberOfLines={1} style={s.pillText}>
            {child.name}
          </Text>
          {!isOne && <IconChevronDown size={14} color={ON_DARK.ink2} />}
        </Pressable>
      )}
      {addsChild && (
        <Pressable
          accessibilityRole="button"
          hitSlop={6}
          onPress={() => setAddingChild(true)}
          style={s.pill}
        >
          <Text style={s.pillText}>{`＋ ${t.coread.addChild}`}</Text>
        </Pressable>
      )}
      <ChildPicker visible={choosing} onClose={() => setChoosing(false)} />
      <ChildEditSheet
        dark
        editing={addingChild ? 'new' : null}
        canDelete={false}
        onClose={() => setAddingChild(false)}
        onSaved={(_, created) => {
          // The sheet closes first, then the new child becomes the one the reading is for. Without
          // a `created` record the current choice stays as it is.
          setAddingChild(false);
          if (created) chooseChild(created.id);
          // Refreshing and syncing run in the background. A failed refresh is swallowed here,
          // since the child has been saved by then and the bar has nothing to report.
          refreshAccess().catch(() => {});
          void sync();
        }}
      />
    </View>
  );
}

/**
 * Lists the session's children in a sheet, with an initial, the name and, if there is one, the
 * age. The initial is taken by spreading the name into code points, so a character outside the
 * basic plane isn't cut in half; an empty name simply leaves the circle empty.
 */
function ChildPicker({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const s = useStyles();
  const { accent } = useColors();
  const { t, uiLang, children, child, chooseChild } = useSession();
  // Closes the sheet itself, as `chooseChild` knows nothing of the picker's state.
  const choose = ({ id }: Child) => {
    onClose();
    chooseChild(id);
  };
  return (
    <BottomSheet
      dark
      visible={visible}
      onClose={onClose}
      secondary={{ kind: 'dismiss', label: t.common.cancel, onPress: onClose }}
    >
      <View style={s.list}>
        {children.map((one) => {
          // As long as no child is chosen, `child?.id` is undefined and no row is marked.
          const selected = one.id === child?.id;
          const age = formatAge(one.birthday, uiLang);
          return (
            <Pressable
              key={one.id}
              accessibilityRole="button"
              {...asChosen(selected)}
              onPress={() => choose(one)}
              style={({ pressed }) => [s.row, pressed && s.pressed]}
            >
              <View style={s.initial}>
                <Text style={s.initialText}>{[...one.name][0]}</Text>
              </View>
              <Text numberOfLines={1} style={s.name}>
                {one.name}
              </Text>
              {age && <Text style={s.age}>{age}</Text>}
              {selected && <IconCheck size={18} strokeWidth={2.4} color={accent} />}
            </Pressable>
          );
        })}
      </View>
    </BottomSheet>
  );
}

/**
 * Most colours are the fixed ones for dark ground, because the bar and its sheets are dark in
 * either theme. The circle with the initial takes its colours from the theme `c`. Its radius of 17
 * is half its width of 34, just as 20 is half of 40 for the back button.
 */
const useStyles = themedStyles((c) => ({
  bar: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingBottom: 10,
  },
  back: {
    width: 40,
    height: 40,
    borderRadius: 20,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: ON_DARK.fill,
  },
  pill: {
    flexShrink: 1,
    height: 36,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: ON_DARK.fill,
  },
  pillText: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 14, color: ON_DARK.ink },
  list: { borderRadius: Radius.inner, overflow: 'hidden', backgroundColor: ON_DARK.fill },
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
  },
  pressed: { backgroundColor: ON_DARK.pressed },
  initial: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.accent,
  },
  initialText: { fontFamily: Font.semibold, fontSize: 15, color: c.onAccent },
  name: { flex: 1, fontFamily: Font.medium, fontSize: 16, color: ON_DARK.ink },
  age: { fontFamily: Font.regular, fontSize: 13, color: ON_DARK.ink3 },
}));
