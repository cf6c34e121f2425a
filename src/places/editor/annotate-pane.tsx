/*
 * Lays out the drawing page: cancel and done at the top, the photo in the middle, colours and
 * tools below. Touches go through `MarkCanvas` to the board, whose `drawing` signal redraws the
 * marks here. The text tool takes a detour: the canvas reports a point, `TextEntry` asks for the
 * words, and the board then gets both. Done turns the photo and its marks into one JPEG and hands
 * it to the caller.
 */
import { type ReactNode, useRef, useState } from 'react';
import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { LIGHT, WHITE, whiteA } from '@/constants/palette';
import { useSignal } from '@/lib/signal';
import { asChosen } from '@/platform/as-chosen';
import { captureJpeg } from '@/platform/capture';
import { CapturedImage } from '@/platform/captured-image';
import { IconArrowDraw, type IconProps, IconRectangle, IconTextTool, IconUndo } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { placePhoto, type Size } from '../photo/photo-box';
import { DeleteBadge, MarkCanvas, type Pen } from './mark-canvas';
import { MarkDrawing } from './mark-drawing';
import { MARK_COLORS, type MarkBoard, type Point } from './marks';
import { TextEntry } from './text-entry';

interface AnnotatePaneProps {
  photoUri: string;
  /** Null until the photo has been measured. */
  aspect: number | null;
  /**
   * Owned by the caller, so the marks outlive this pane and are there again when the user comes
   * back from naming the bookcase.
   */
  board: MarkBoard;
  pen: Pen;
  /**
   * Receives a whole new pen in which either the colour or the tool differs.
   */
  onPen: (pen: Pen) => void;
  onCancel: () => void;
  /** The photo with its marks, as the base64 text of a JPEG; null when it could not be drawn. */
  onDone: (picture: string | null) => void;
}

/** Shows the photo and lets the user draw on it. */
export function AnnotatePane({ photoUri, aspect, board, pen, ...props }: AnnotatePaneProps) {
  const t = useStrings();
  const insets = useSafeAreaInsets();
  // The view that is captured. It holds only the photo and the marks; the touch surface and the
  // delete badge lie outside it and so never get into the picture.
  const canvas = useRef<View>(null);
  // The space left for the photo, known after the first layout.
  const [area, setArea] = useState<Size | null>(null);
  // Where the next text will stand. `TextEntry` is open as long as this is set.
  const [writesAt, setWritesAt] = useState<Point | null>(null);
  const [capturing, setCapturing] = useState(false);
  const drawing = useSignal(board.drawing);
  const selected = drawing.marks.find(({ id }) => id === drawing.selectedId);
  // Needs both the photo's aspect and the measured area; until then neither the photo nor the
  // touch surface is drawn. The box has the photo's own proportions, and touches are measured from
  // its corner.
  const photo = aspect && area ? placePhoto(aspect, { cover: area, fit: 'contain' }) : null;

  // Ends in `onDone` whether or not the capture succeeds, so a failure doesn't hold the user here.
  const finish = async () => {
    if (capturing) return;
    board.deselect();
    setCapturing(true);
    // A failed capture becomes null, and the caller then falls back to the plain photo.
    const picture = await captureJpeg(canvas, 0.8).catch(() => null);
    setCapturing(false);
    // Line breaks inside the base64 text are removed, as the caller puts it into a data URI:
    // 'AB\nCD' becomes 'ABCD'. `||` rather than `??` also turns an empty text into null.
    props.onDone(picture?.replace(/\s/g, '') || null);
  };

  // The order inside the photo's box matters: the captured view at the bottom, the touch surface
  // over it, and the delete badge on top, where it gets its own taps. `collapsable={false}` keeps
  // Android from dropping the captured view, which the ref needs. An unfinished mark is drawn
  // last, above the finished ones.
  return (
    <View style={[s.pane, { paddingTop: insets.top, paddingBottom: insets.bottom + 12 }]}>
      <View style={s.head}>
        <Pressable accessibilityRole="button" hitSlop={8} onPress={props.onCancel}>
          <Text style={s.cancel}>{t.common.cancel}</Text>
        </Pressable>
        <Text numberOfLines={1} style={s.hint}>
          {t.locationEditor.annotateHint}
        </Text>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.common.done}
          aria-busy={capturing}
          hitSlop={8}
          onPress={finish}
          style={s.done}
        >
          {capturing ? (
            <ActivityIndicator size="small" color={LIGHT.onAccent} />
          ) : (
            <Text style={s.doneLabel}>{t.common.done}</Text>
          )}
        </Pressable>
      </View>
      <View
        style={s.area}
        onLayout={({ nativeEvent: { layout } }) => setArea({ w: layout.width, h: layout.height })}
      >
        {photo && (
          <View style={{ width: photo.w, height: photo.h }}>
            <View ref={canvas} collapsable={false} style={StyleSheet.absoluteFill}>
              <CapturedImage
                source={{ uri: photoUri }}
                contentFit="cover"
                style={StyleSheet.absoluteFill}
              />
              <MarkDrawing
                marks={drawing.draft ? [...drawing.marks, drawing.draft] : drawing.marks}
                photo={photo}
              />
            </View>
            <MarkCanvas board={board} pen={pen} onText={setWritesAt} />
            {selected && (
              <DeleteBadge mark={selected} photo={photo} onPress={board.deleteSelected} />
            )}
          </View>
        )}
      </View>
      <View style={s.colors}>
        {MARK_COLORS.map((color) => (
          <Pressable
            key={color}
            accessibilityRole="radio"
            accessibilityLabel={color}
            aria-checked={color === pen.color}
            hitSlop={6}
            onPress={() => props.onPen({ ...pen, color })}
            style={[s.color, { backgroundColor: color }, color === pen.color && s.chosenColor]}
          />
        ))}
      </View>
      <View style={s.tools}>
        {TOOLS.map(({ tool, label, Icon }) => (
          <ToolBtn
            key={tool}
            label={t.locationEditor[label]}
            Icon={Icon}
            active={tool === pen.tool}
            onPress={() => props.onPen({ ...pen, tool })}
          />
        ))}
        <View style={s.divider} />
        <ToolBtn label={t.locationEditor.toolUndo} Icon={IconUndo} onPress={board.undo} />
      </View>
      {writesAt && (
        <TextEntry
          onCancel={() => setWritesAt(null)}
          onSubmit={(text) => {
            // Closes the entry first. `writesAt` still holds the tapped point on the next line,
            // because the new state shows only in the next render.
            setWritesAt(null);
            board.write(text, writesAt, pen.color);
          }}
        />
      )}
    </View>
  );
}

/**
 * `as const` keeps the literal types, so that `label` can be used as a key of the strings and
 * `tool` fits the pen.
 */
const TOOLS = [
  { tool: 'arrow', label: 'toolArrow', Icon: IconArrowDraw },
  { tool: 'box', label: 'toolBox', Icon: IconRectangle },
  { tool: 'text', label: 'toolText', Icon: IconTextTool },
] as const;

interface ToolBtnProps {
  label: string;
  Icon: (props: IconProps) => ReactNode;
  /**
   * Left out for undo, which acts at once and is never the chosen tool.
   */
  active?: boolean;
  onPress: () => void;
}

function ToolBtn({ label, Icon, active = false, onPress }: ToolBtnProps) {
  // Icon and label share one colour, so the choice shows in both.
  const color = active ? LIGHT.accent : WHITE;
  return (
    <Pressable
      accessibilityRole="button"
      {...asChosen(active)}
      onPress={onPress}
      style={[s.tool, active && s.activeTool]}
    >
      <Icon size={22} color={color} />
      <Text style={[s.toolLabel, { color }]}>{label}</Text>
    </Pressable>
  );
}

/**
 * Fixed colours instead of the theme's: the pane has no background of its own and lies on the
 * editor's `PHOTO_BG` in either scheme. `area` takes the height that the other rows leave, which
 * limits the photo's size. The chosen colour grows from 24 to 30 by a transform, so its neighbours
 * don't move. The minimum width of `done` keeps the button from collapsing when the spinner
 * replaces its label.
 */
const s = StyleSheet.create({
  pane: { flex: 1 },
  head: {
    height: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
  },
  cancel: { fontFamily: Font.medium, fontSize: 15, color: WHITE },
  hint: {
    flex: 1,
    fontFamily: Font.regular,
    fontSize: 14,
    color: whiteA(0.7),
    textAlign: 'center',
  },
  done: {
    minWidth: 64,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: LIGHT.accent,
  },
  doneLabel: { fontFamily: Font.semibold, fontSize: 15, color: LIGHT.onAccent },
  area: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  colors: { flexDirection: 'row', justifyContent: 'center', gap: 18, paddingVertical: 14 },
  color: { width: 24, height: 24, borderRadius: 12, borderWidth: 1, borderColor: whiteA(0.4) },
  chosenColor: { borderWidth: 3, borderColor: WHITE, transform: [{ scale: 1.25 }] },
  tools: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  tool: {
    minWidth: 64,
    alignItems: 'center',
    gap: 4,
    paddingVertical: 8,
    paddingHorizontal: 10,
    borderRadius: Radius.inner,
  },
  activeTool: { backgroundColor: whiteA(0.14) },
  toolLabel: { fontFamily: Font.medium, fontSize: 12, lineHeight: 16 },
  divider: { width: 1, height: 30, backgroundColor: whiteA(0.2) },
});
