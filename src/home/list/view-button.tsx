/*
 * Draws a round button pinned over the right edge of its parent, which leaves its action to
 * `onPress`. The view picks the icon, and inverted colors show that the view differs from the
 * default. The strip to the button's left fades into the ground color and lets touches through to
 * whatever lies under it.
 */
import { Pressable, View } from 'react-native';

import { Gradient } from '@/ui/gradient';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { ChipHeight, Space, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { isDefaultView, type ShelfView } from '@/shelf/view-settings';

export const VIEW_BUTTON_WIDTH = 40;

/**
 * Thirteen stops from 0 to 1 on a curve that starts slowly: the middle one is 0.5 ** 1.4, about
 * 0.38.
 */
const FADE = Array.from({ length: 13 }, (_, at) => (at / 12) ** 1.4);

/**
 * The first match wins, so order outranks layout: a shuffled list gets 'shuffle', not 'viewList'.
 */
function glyphOf({ order, layout, sets, overrides }: ShelfView): GlyphName {
  if (order === 'shuffle') return 'shuffle';
  if (order === 'title') return 'sortByAlpha';
  if (layout === 'list') return 'viewList';
  return sets === 'spread' || Object.keys(overrides).length > 0 ? 'viewModule' : 'tune';
}

interface ViewButtonProps {
  view: ShelfView;
  /** The sets on the shelf. Settings of sets that have left it don't mark the button as changed. */
  setIds: string[];
  onPress: () => void;
}

/** Opens the sheet for arranging the shelf. The chips scroll away under the button's edge. */
export function ViewButton({ view, setIds, onPress }: ViewButtonProps) {
  const { shelfView } = useStrings();
  const c = useColors();
  const s = useStyles();
  const changed = !isDefaultView(view, setIds);
  return (
    <View pointerEvents="box-none" style={s.dock}>
      <View pointerEvents="none" style={s.fade}>
        <Gradient color={c.ground} stops={FADE} to="right" />
      </View>
      <View style={s.ground}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={shelfView.button}
          hitSlop={6}
          onPress={onPress}
          style={[s.button, changed && s.changed]}
        >
          <MIcon name={glyphOf(view)} size={18} color={changed ? c.onInk : c.ink2} />
        </Pressable>
      </View>
    </View>
  );
}

/**
 * The dock reaches Space.page past its parent and the ground pads by as much, so the button itself
 * ends at the parent's edge.
 */
const useStyles = themedStyles((c) => ({
  dock: { position: 'absolute', right: -Space.page, top: 0, bottom: 0, flexDirection: 'row' },
  fade: { width: 24 },
  ground: { justifyContent: 'center', paddingRight: Space.page, backgroundColor: c.ground },
  button: {
    width: VIEW_BUTTON_WIDTH,
    height: ChipHeight,
    borderRadius: ChipHeight / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.surface,
  },
  changed: { backgroundColor: c.ink },
}));
