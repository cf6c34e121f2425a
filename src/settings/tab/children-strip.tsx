/*
 * Lays out the children's cards in a horizontal scroller, followed by a tile for adding a child,
 * and lets a manager reorder them by holding and dragging. `stripSizes` gives the widths, and
 * `useChildDrag` gives the order to show, the lifted card and its way, which `Place` turns into
 * movement. The scroller writes its offset and content width into the `place` ref, which is handed
 * to the drag and is also read when the strip scrolls to the current child.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';

import { setCurrentChildId } from '@/api/current-child';
import { Limits } from '@/constants/limits';
import { ShadowBleed } from '@/constants/metrics';
import { useHandler } from '@/lib/use-handler';
import { type Child } from '@/store/children';
import { CardSkeleton } from '@/ui/card-skeleton';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { IconPlus } from '@/ui/icons';
import { tell } from '@/ui/questions';
import { useKeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, Radius, Space, themedStyles, useColors } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { ChildCard } from './child-card';
import { makesRoom, scrollToCard, STRIP_GAP, stripSizes } from './strip-sizes';
import { useChildDrag } from './use-child-drag';

interface ChildrenStripProps {
  items: readonly Child[];
  /**
   * Keyed by the child's id. A missing entry reaches the card as undefined and hides the count,
   * whereas 0 is shown.
   */
  times: Map<string, number>;
  currentId: string | null;
  /** It isn't known yet whether the family has any children. */
  loading: boolean;
  isManager: boolean;
  onEdit: (child: 'new' | Child) => void;
}

/**
 * The family's children. A tap chooses the child to read with; a card that is held can be moved.
 */
export function ChildrenStrip(props: ChildrenStripProps) {
  const { items, times, currentId, loading, isManager, onEdit } = props;
  const { settingsPage: t } = useStrings();
  const s = useStyles();
  const { width: column, beside, margin } = useColumn();
  // The visible width of the strip is the column plus the space on both sides of it: a column of
  // 600 with 100 beside it gives 800.
  const window = column + 2 * beside;
  const sizes = stripSizes(column, items.length, isManager);
  const scroller = useRef<ScrollView>(null);
  // Kept in a ref, so that scroll events don't render the strip again.
  const place = useRef({ x: 0, content: 0 });
  const { pitch } = sizes;
  const drag = useChildDrag({ children: items, currentId, pitch, window, scroller, place });
  const keep = useKeepSwipe({});
  const solo = items.length === 1;

  // A child that isn't in `items` gives index -1 and no scrolling. A null from `scrollToCard`
  // likewise leaves the strip where it is.
  const reveal = useHandler((childId: string) => {
    const at = items.findIndex(({ id }) => id === childId);
    const x =
      at < 0 ? null : scrollToCard(at, pitch, { window, margin, scrolled: place.current.x });
    if (x !== null) scroller.current?.scrollTo({ x, animated: true });
  });
  // Relies on `useHandler` returning the same function between renders. With a new one each time,
  // the effect would run after every render and could pull the strip back while the user scrolls.
  useEffect(() => {
    if (currentId) reveal(currentId);
  }, [currentId, reveal]);

  const add = () => {
    // Checked on the tap, so the tile stays visible at the limit and the user learns why no child
    // can be added. With a limit of 6, five children would still open the form and six would bring
    // the notice.
    if (items.length < Limits.maxChildren) onEdit('new');
    else void tell(t.childrenFull(Limits.maxChildren), t.childrenFullDetail);
  };

  // Scrolling is off while a card is lifted, so that the finger moves the card and not the strip.
  // While loading with no children, a skeleton stands where the add tile would be, since an
  // invitation to add the first child could be wrong. The negative margin lets the strip reach
  // past the column, and the row's left padding puts the first card back in line.
  return (
    <View {...keep} style={[s.reach, { marginHorizontal: -margin }]}>
      <ScrollView
        ref={scroller}
        horizontal
        scrollEnabled={drag.liftedId === null}
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => (place.current.x = nativeEvent.contentOffset.x)}
        onContentSizeChange={(content) => (place.current.content = content)}
      >
        <View {...drag.panHandlers} style={[s.row, { paddingLeft: margin }]}>
          {drag.shown.map((child, at) => {
            // `at` is a position in `drag.shown`, not in `items`. Both `makesRoom` and `drag.lift`
            // are given this position.
            const isCurrent = child.id === currentId;
            const lifted = child.id === drag.liftedId;
            return (
              <Place
                key={child.id}
                lifted={lifted}
                x={drag.x}
                shift={drag.way ? makesRoom(at, drag.way.from, drag.way.hover) * pitch : 0}
                glides={drag.way !== null}
              >
                <ChildCard
                  child={child}
                  times={times.get(child.id)}
                  isCurrent={isCurrent}
                  isManager={isManager}
                  solo={solo}
                  width={solo ? sizes.solo : sizes.card}
                  lifted={lifted}
                  onPress={() => {
                    // The first tap on a card selects the child; a tap on the card already
                    // selected opens it for editing, or does nothing if the user isn't a manager.
                    if (!isCurrent) void setCurrentChildId(child.id);
                    else if (isManager) onEdit(child);
                  }}
                  onLongPress={() => isManager && items.length > 1 && drag.lift(at)}
                  onPressOut={drag.onPressOut}
                />
              </Place>
            );
          })}
          {loading && items.length === 0 && (
            <CardSkeleton height={103} style={{ width: sizes.card }} />
          )}
          {isManager && !(loading && items.length === 0) && (
            <AddTile
              width={sizes.add}
              label={items.length < 2 ? t.addChild : null}
              name={t.addChild}
              stacked={solo}
              onPress={add}
            />
          )}
          {isManager && !loading && items.length === 0 && sizes.half >= 100 && (
            <View style={[s.art, { width: sizes.half }]}>
              <EmptyStateArt kind="childProfile" maxWidth={sizes.half} />
            </View>
          )}
        </View>
      </ScrollView>
    </View>
  );
}

interface PlaceProps {
  lifted: boolean;
  /**
   * A shared value, so the card can follow the finger without a React render. All places get the
   * same one, but it moves just the lifted card.
   */
  x: SharedValue<number>;
  /** How far the card moves aside for the one that is being dragged. */
  shift: number;
  /**
   * True while a drag has a way: neighbours then take 160 ms to move aside. When the way is gone,
   * `shift` falls to 0 with no transition, so the cards don't visibly slide back.
   */
  glides: boolean;
  children: ReactNode;
}

/**
 * Two nested views split the work: the outer one makes room for a dragged card, the inner one
 * follows the finger and enlarges. The `zIndex` belongs on the outer view, because the outer views
 * are the siblings that overlap.
 */
function Place({ lifted, x, shift, glides, children }: PlaceProps) {
  const held = useAnimatedStyle(() => ({
    transform: [{ translateX: lifted ? x.get() : 0 }, { scale: lifted ? 1.06 : 1 }],
  }));
  // The style `held` always stays on a view of its own. Phones keep what an animated style has once
  // set, so a card that lost this style after a drag would stay enlarged.
  return (
    <Animated.View
      style={{
        zIndex: lifted ? 2 : 0,
        transform: [{ translateX: shift }],
        transitionProperty: 'transform',
        transitionDuration: glides ? 160 : 0,
      }}
    >
      <Animated.View style={held}>{children}</Animated.View>
    </Animated.View>
  );
}

interface AddTileProps {
  width: number;
  /**
   * Null leaves just the plus sign, which the strip uses from two children on. `name` still tells
   * screen readers what the tile does.
   */
  label: string | null;
  name: string;
  stacked: boolean;
  onPress: () => void;
}

function AddTile({ width, label, name, stacked, onPress }: AddTileProps) {
  const s = useStyles();
  const { accentText } = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={name}
      onPress={onPress}
      style={[s.add, { width }, stacked && s.stacked]}
    >
      <IconPlus size={20} color={accentText} />
      {!!label && <Text style={s.addLabel}>{label}</Text>}
    </Pressable>
  );
}

/**
 * `reach` takes back with a negative margin the vertical padding that `row` adds. The shadows thus
 * get room inside the scroller, which would cut them off, and the strip takes no extra height.
 */
const useStyles = themedStyles((c) => ({
  reach: { marginVertical: -ShadowBleed },
  row: {
    flexDirection: 'row',
    gap: STRIP_GAP,
    paddingRight: Space.page,
    paddingVertical: ShadowBleed,
  },
  art: { justifyContent: 'center', alignItems: 'center', pointerEvents: 'none' },
  add: {
    minHeight: 96,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 8,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.accent,
  },
  stacked: { flexDirection: 'column' },
  addLabel: {
    flexShrink: 1,
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.accentText,
  },
}));
