import { useRef, useState } from 'react';
import { View } from 'react-native';

import { type Bookcase } from '@/store/locations';
import { FadeScroll } from '@/ui/fade-scroll';
import { KeepSwipe } from '@/ui/swipes';
import { useColors } from '@/ui/theme';
import { useLongPressDrag } from '@/ui/use-long-press-drag';

import { type Size } from '../photo/photo-box';
import { framesOf, itemUnder } from './drop';
import { GRID_GAP, gridHeight } from './grid-height';
import { ShelfTile } from './shelf-tile';

/** The grid has two columns, or more where each of them is at least this wide. */
const LEAST_TILE = 200;
/** Room for a tile that grows when it is lifted. */
const EDGE = 8;

interface ShelfGridProps {
  bookcases: Bookcase[];
  width: number;
  /** The room for the grid's card, with its head; null until it has been measured. */
  available: number | null;
  canMerge: boolean;
  onOpen: (id: string) => void;
  /** Called when one bookcase was dropped on another. */
  onMerge: (sourceId: string, targetId: string) => void;
}

/** The bookcases at home. One with a single photo can be dropped on another, to merge them. */
export function ShelfGrid({ bookcases, width, available, canMerge, ...props }: ShelfGridProps) {
  const { surface } = useColors();
  const sizes = useRef(new Map<string, Size>());
  const [hovered, setHovered] = useState<string | null>(null);
  const [content, setContent] = useState(0);
  const [tile, setTile] = useState(0);
  const under = useRef<string | null>(null);
  const columns = Math.max(2, Math.floor(width / LEAST_TILE));
  const drag = useLongPressDrag({
    onMove(id, dx, dy) {
      const ids = bookcases.map((bookcase) => bookcase.id);
      under.current = itemUnder(framesOf(ids, sizes.current, GRID_GAP, columns), id, dx, dy);
      setHovered(under.current);
    },
    onEnd(id, cancelled) {
      const target = under.current;
      under.current = null;
      setHovered(null);
      if (target && !cancelled) props.onMerge(id, target);
      return false;
    },
  });
  const tileWidth = Math.floor((width - (columns - 1) * GRID_GAP) / columns);
  const dragging = drag.dragId !== null;
  return (
    <KeepSwipe
      enabled={dragging}
      style={{
        maxHeight: gridHeight({ available, content, tile }),
        marginHorizontal: -EDGE,
      }}
    >
      <FadeScroll
        fadeColor={surface}
        fadeHeight={72}
        nestedScrollEnabled
        scrollEnabled={!dragging}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ paddingHorizontal: EDGE }}
        onContentSizeChange={(_, height) => setContent(height)}
      >
        <View
          {...drag.panHandlers}
          style={{ flexDirection: 'row', flexWrap: 'wrap', gap: GRID_GAP }}
        >
          {bookcases.map((bookcase, at) => (
            <ShelfTile
              key={bookcase.id}
              bookcase={bookcase}
              width={tileWidth}
              drag={drag}
              hovered={bookcase.id === hovered}
              merges={canMerge && bookcases.length > 1 && bookcase.photos.length === 1}
              onOpen={() => props.onOpen(bookcase.id)}
              onSize={(size) => {
                sizes.current.set(bookcase.id, size);
                if (at === 0) setTile(size.h);
              }}
            />
          ))}
        </View>
      </FadeScroll>
    </KeepSwipe>
  );
}
