/*
 * Lists earlier searches in a panel laid over the page, with a backdrop behind it that dismisses
 * it. The entries belong to the caller: taps are reported through callbacks, and the list changes
 * here when new `items` arrive. The panel itself keeps two switches, one for showing the full list
 * and one for edit mode, in which a tap on an entry removes it instead of searching for it.
 */
import { useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { keepFocus } from '@/platform/browser-styles';
import { IconChevronDown, IconClock, IconClose, IconTrash } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, ShelfColumn, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * The expand button appears from the seventh entry on; with six or fewer there is nothing to
 * unfold.
 */
const FIRST_SHOWN = 6;

interface SearchHistoryPanelProps {
  /**
   * Each text doubles as the React key of its cell, so the list must not hold the same text twice.
   */
  items: string[];
  /** Where the search box ends. */
  top: number;
  onPick: (entry: string) => void;
  /**
   * Called on a single tap in edit mode, without a question first. Edit mode stays on, so several
   * entries can be removed in a row.
   */
  onRemove: (entry: string) => void;
  /**
   * Offered in edit mode, and also called without asking.
   */
  onClear: () => void;
  onDismiss: () => void;
}

/** Recent searches, under the search box while nothing is typed. */
export function SearchHistoryPanel({
  items,
  top,
  onPick,
  onRemove,
  onClear,
  onDismiss,
}: SearchHistoryPanelProps) {
  const { home } = useStrings();
  const c = useColors();
  const s = useStyles();
  const [expanded, setExpanded] = useState(false);
  const [editing, setEditing] = useState(false);
  // Edit mode shows the whole list even when it is folded, so that each entry can be reached for
  // removal. With 9 items, 6 are shown at first and 9 while editing; leaving edit mode goes back
  // to 6 unless the list had been expanded.
  const shown = expanded || editing ? items : items.slice(0, FIRST_SHOWN);
  // The order of the children matters: the backdrop fills the layer and comes first, so the panel
  // lies over it and receives its own taps. `keyboardShouldPersistTaps` lets a tap act while the
  // keyboard is open; otherwise the first one would just close the keyboard.
  return (
    <View {...keepFocus} style={[s.layer, { top }]}>
      <Pressable
        accessible={false}
        aria-hidden
        importantForAccessibility="no-hide-descendants"
        onPress={onDismiss}
        style={s.backdrop}
      />
      <ScrollView
        keyboardShouldPersistTaps="always"
        contentContainerStyle={ShelfColumn}
        style={s.panel}
      >
        <View style={s.head}>
          <Text style={s.title}>{home.historyTitle}</Text>
          {editing ? (
            <>
              <Pressable accessibilityRole="button" hitSlop={8} onPress={onClear}>
                <Text style={s.link}>{home.historyClear}</Text>
              </Pressable>
              <Pressable
                accessibilityRole="button"
                hitSlop={8}
                onPress={() => setEditing(false)}
                style={s.done}
              >
                <Text style={s.doneText}>{home.historyDone}</Text>
              </Pressable>
            </>
          ) : (
            <>
              {items.length > FIRST_SHOWN && (
                <>
                  <Pressable
                    accessibilityRole="button"
                    aria-expanded={expanded}
                    hitSlop={8}
                    onPress={() => setExpanded(!expanded)}
                    style={s.expand}
                  >
                    <Text style={s.link}>
                      {expanded ? home.historyCollapse : home.historyExpand}
                    </Text>
                    <View style={expanded && s.upsideDown}>
                      <IconChevronDown size={13} color={c.ink3} />
                    </View>
                  </Pressable>
                  <View style={s.divider} />
                </>
              )}
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={home.historyEdit}
                hitSlop={10}
                onPress={() => setEditing(true)}
              >
                <IconTrash size={16} color={c.ink3} />
              </Pressable>
            </>
          )}
        </View>
        <View style={s.entries}>
          {shown.map((entry) => (
            <View key={entry} style={s.cell}>
              <Pressable
                accessibilityRole="button"
                onPress={() => (editing ? onRemove(entry) : onPick(entry))}
                style={[s.entry, editing && s.removable]}
              >
                {!editing && <IconClock size={14} color={c.ink3} />}
                <Text numberOfLines={1} style={s.entryText}>
                  {entry}
                </Text>
                {editing && <IconClose size={12} color={c.ink3} />}
              </Pressable>
            </View>
          ))}
        </View>
      </ScrollView>
    </View>
  );
}

/**
 * Cells take half the width, so six entries fill three rows of 36, which is 108. With the head of
 * 40 and the bottom padding of 12 that makes 160, within the panel's 240; a longer list scrolls.
 * The negative margin of `entries` cancels the side padding of the outer cells, which lines them
 * up with the head.
 */
const useStyles = themedStyles((c) => ({
  layer: { position: 'absolute', left: 0, right: 0, bottom: 0, zIndex: 5 },
  backdrop: { position: 'absolute', left: 0, right: 0, top: 0, bottom: 0 },
  panel: {
    flexGrow: 0,
    maxHeight: 240,
    backgroundColor: c.ground,
    borderBottomWidth: 1,
    borderBottomColor: c.line,
  },
  head: { height: 40, flexDirection: 'row', alignItems: 'center', gap: 14 },
  title: { flex: 1, fontFamily: Font.semibold, fontSize: 13, color: c.ink },
  link: { fontFamily: Font.medium, fontSize: 12, color: c.ink3 },
  done: {
    paddingHorizontal: 12,
    paddingVertical: 5,
    borderRadius: 13,
    backgroundColor: c.accent,
  },
  doneText: { fontFamily: Font.semibold, fontSize: 12, color: c.onAccent },
  expand: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  upsideDown: { transform: [{ rotate: '180deg' }] },
  divider: { width: 1, height: 12, backgroundColor: c.hairline },
  entries: { flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -4, paddingBottom: 12 },
  cell: { width: '50%', height: 36, paddingHorizontal: 4, paddingVertical: 2 },
  entry: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingRight: 8,
    borderRadius: 9,
  },
  removable: { paddingLeft: 10, backgroundColor: c.chipSoft },
  entryText: { flex: 1, fontFamily: Font.regular, fontSize: 14, color: c.ink2 },
}));
