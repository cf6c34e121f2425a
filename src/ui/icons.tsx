/*
 * Draws the app's line icons as SVG on a shared grid of 24 by 24 units. `stroke` turns a drawing
 * into a component: it sets colour, line width, round ends and fill on the outer `Svg`, and the
 * shapes inside inherit them unless they set their own. Most drawings are fixed elements made
 * once, when the module loads. Those with solid parts are functions instead, which get the icon's
 * colour at each render.
 */
import { type ReactNode } from 'react';
import Svg, { Circle, Path, Rect } from 'react-native-svg';

import { currentColors } from './theme';

export interface IconProps {
  size?: number;
  /** Pass one from `useColors`: the default ignores a `ForcedScheme` around the icon. */
  color?: string;
  /** In units of the 24-unit grid: lines grow with the icon. */
  strokeWidth?: number;
  /**
   * Reaches the shapes that set no fill of their own. Open paths are filled too, as if a straight
   * line joined their ends.
   */
  fill?: string;
}

/**
 * Takes a function when a shape must be filled in the icon's colour, because the inherited fill is
 * 'none' by default. The default colour is read anew at each render that gets no `color`, but
 * nothing here subscribes to a change of theme.
 */
const stroke = (drawing: ReactNode | ((color: string) => ReactNode)) =>
  function StrokeIcon({
    size = 20,
    color = currentColors().ink,
    strokeWidth = 1.8,
    fill = 'none',
  }: IconProps) {
    // The `viewBox` scales everything, lines included: at the default size of 20, a line width of
    // 1.8 is drawn 1.8 × 20 / 24 = 1.5 wide.
    return (
      <Svg
        aria-hidden
        width={size}
        height={size}
        viewBox="0 0 24 24"
        stroke={color}
        strokeWidth={strokeWidth}
        strokeLinecap="round"
        strokeLinejoin="round"
        fill={fill}
      >
        {typeof drawing === 'function' ? drawing(color) : drawing}
      </Svg>
    );
  };

/**
 * Two upright spines, and a third that leans against them.
 */
export const IconShelf = stroke(
  <>
    <Path d="M4 5h4v14H4zM10 5h4v14h-4z" />
    <Path d="M13.1 19 16.6 5.6l3.4.9-3.5 13.4z" />
  </>,
);
export const IconCalendar = stroke(
  <>
    <Rect x={3.5} y={5} width={17} height={15} rx={2.5} />
    <Path d="M3.5 10h17M8 3v4M16 3v4" />
  </>,
);
/**
 * Both hands are one path that bends at the centre, so the round join leaves no gap there.
 */
export const IconClock = stroke(
  <>
    <Circle cx={12} cy={12} r={8.5} />
    <Path d="M12 7.4V12l3 1.9" />
  </>,
);
/**
 * The knobs set their own fill to 'none', so they stay hollow even when the icon is given a
 * `fill`.
 */
export const IconSliders = stroke(
  <>
    <Path d="M4 6.5h16M4 12h16M4 17.5h16" />
    <Circle cx={9} cy={6.5} r={2.2} fill="none" />
    <Circle cx={15} cy={17.5} r={2.2} fill="none" />
  </>,
);
/**
 * Shared by the two scan icons, which differ only in their bars. A change here moves the corners
 * of both.
 */
const scanCorners = (
  <Path d="M3 7V5a2 2 0 0 1 2-2h2M17 3h2a2 2 0 0 1 2 2v2M21 17v2a2 2 0 0 1-2 2h-2M7 21H5a2 2 0 0 1-2-2v-2" />
);
export const IconScan = stroke(
  <>
    {scanCorners}
    <Path d="M7 8v8M11 8v8M15 8v8" />
  </>,
);
/**
 * Four bars between 7 and 17, where `IconScan` has three between 7 and 15.
 */
export const IconScanWide = stroke(
  <>
    {scanCorners}
    <Path d="M7 8v8M10 8v8M13.5 8v8M17 8v8" />
  </>,
);
/**
 * The handle starts about 7.6 units from the centre of the lens, just outside its radius of 7. At
 * the default line width the two strokes overlap, but much thinner lines would show a gap.
 */
export const IconSearch = stroke(
  <>
    <Circle cx={11} cy={11} r={7} />
    <Path d="m16.4 16.4 3.6 3.6" />
  </>,
);
export const IconCheckCircle = stroke(
  <>
    <Circle cx={12} cy={12} r={8.5} />
    <Path d="m8.4 12.3 2.5 2.5 4.7-5" />
  </>,
);
export const IconArchiveBox = stroke(
  <>
    <Rect x={3.5} y={4} width={17} height={4.5} rx={1.2} />
    <Path d="M5 8.5V18a2 2 0 0 0 2 2h10a2 2 0 0 0 2-2V8.5" />
    <Path d="M10 12.5h4" />
  </>,
);
export const IconClose = stroke(<Path d="M6 6l12 12M18 6 6 18" />);
export const IconChevronDown = stroke(<Path d="m6 9 6 6 6-6" />);
export const IconChevronRight = stroke(<Path d="m9 5 7 7-7 7" />);
export const IconChevronLeft = stroke(<Path d="m15 5-7 7 7 7" />);
/**
 * After a small `m`, further pairs of numbers are relative lines. The upper shaft ends at (17,
 * 8.5), the pen jumps to (14, 5.5), and the head is drawn through (17, 8.5) to (14, 11.5). The
 * lower arrow mirrors this and points left.
 */
export const IconSwitch = stroke(
  <>
    <Path d="M4 8.5h13m-3-3 3 3-3 3" />
    <Path d="M20 15.5H7m3-3-3 3 3 3" />
  </>,
);
export const IconCheck = stroke(<Path d="m4 12.5 5 5 11-11" />);
export const IconPlus = stroke(<Path d="M12 4v16M4 12h16" />);
export const IconMinus = stroke(<Path d="M4 12h16" />);
export const IconFlash = stroke(<Path d="M13 2 4.5 13H11l-1 9 8.5-11H12z" />);
export const IconCamera = stroke(
  <>
    <Path d="M5.5 6h1.7c1.6 0 1.7-2.9 4.1-2.9h1.4c2.4 0 2.5 2.9 4.1 2.9h1.7A2.5 2.5 0 0 1 21 8.5v9a2.5 2.5 0 0 1-2.5 2.5h-13A2.5 2.5 0 0 1 3 17.5v-9A2.5 2.5 0 0 1 5.5 6z" />
    <Circle cx={12} cy={13} r={3.6} />
  </>,
);
export const IconTablet = stroke(
  <>
    <Rect x={4} y={3} width={16} height={18} rx={2.5} />
    <Path d="M10.5 17.5h3" />
  </>,
);
export const IconPhoto = stroke(
  <>
    <Rect x={3} y={4} width={18} height={16} rx={2.5} />
    <Circle cx={8.5} cy={9.5} r={1.8} />
    <Path d="m4 17 5-4.5 4 3.5 3-2.5 4 3.5" />
  </>,
);
export const IconBookOpen = stroke(
  <>
    <Path d="M3.5 5.5a16 16 0 0 1 8.5 2 16 16 0 0 1 8.5-2v13a16 16 0 0 0-8.5 2 16 16 0 0 0-8.5-2z" />
    <Path d="M12 7.5v13" />
  </>,
);
export const IconBulb = stroke(
  <>
    <Path d="M9 15c0-.5-.3-.8-1.24-1.76a6 6 0 1 1 8.48 0C15.3 14.2 15 14.5 15 15z" />
    <Path d="M9 18h6M10 21h4" />
  </>,
);
export const IconCopy = stroke(
  <>
    <Rect x={9} y={9} width={11} height={11} rx={2.5} />
    <Path d="M15 5.5A1.5 1.5 0 0 0 13.5 4h-8A1.5 1.5 0 0 0 4 5.5v6A2.5 2.5 0 0 0 6.5 14" />
  </>,
);
/**
 * A solid dot without an outline, so its radius stays as given whatever the `strokeWidth`.
 */
const dot = (x: number, y: number, r: number, color: string) => (
  <Circle cx={x} cy={y} r={r} fill={color} stroke="none" />
);
export const IconDots = stroke((color) => (
  <>
    {dot(12, 6, 1.6, color)}
    {dot(12, 12, 1.6, color)}
    {dot(12, 18, 1.6, color)}
  </>
));
export const IconMenu = stroke(<Path d="M4 6h16M4 12h16M4 18h10" />);
/**
 * Unlike those made by `dot`, these bullets keep the inherited outline: with a line width of 1.8
 * their radius is 1 + 0.9 = 1.9 units, and they grow with `strokeWidth`.
 */
export const IconList = stroke((color) => (
  <>
    <Path d="M9 6h11M9 12h11M9 18h11" />
    <Circle cx={4.5} cy={6} r={1} fill={color} />
    <Circle cx={4.5} cy={12} r={1} fill={color} />
    <Circle cx={4.5} cy={18} r={1} fill={color} />
  </>
));
/**
 * The line of length .01 is the dot of the letter: its round ends make it a spot as wide as the
 * stroke. With other line ends it would all but vanish.
 */
export const IconInfo = stroke(
  <>
    <Circle cx={12} cy={12} r={9} />
    <Path d="M12 16v-4M12 8.5h.01" />
  </>,
);
export const IconHelp = stroke(
  <>
    <Circle cx={12} cy={12} r={9} />
    <Path d="M9.6 9.3a2.5 2.5 0 0 1 4.9.8c0 1.6-2.5 2.1-2.5 3v.4" />
    <Path d="M12 16.6h.01" />
  </>,
);
export const IconShare = stroke(
  <>
    <Path d="M4 12v7a2 2 0 0 0 2 2h12a2 2 0 0 0 2-2v-7" />
    <Path d="M12 15V2" />
    <Path d="m8 6 4-4 4 4" />
  </>,
);
export const IconCart = stroke(
  <>
    <Path d="M3 4h2l3.7 11.7h8.4L20 8H6.2" />
    <Circle cx={9.5} cy={19.5} r={1.3} />
    <Circle cx={17} cy={19.5} r={1.3} />
  </>,
);
export const IconMapPin = stroke(
  <>
    <Path d="M12 21c-1.6-1.9-7-5.6-7-10a7 7 0 0 1 14 0c0 4.4-5.4 8.1-7 10z" />
    <Circle cx={12} cy={11} r={2.6} />
  </>,
);
/**
 * The curve ends at (5, 19), which is also the corner of the head. Move both together.
 */
export const IconArrowDraw = stroke(
  <>
    <Path d="M20 4C18.5 11.5 12.5 17 5 19" />
    <Path d="m4 12 1 7 7-1" />
  </>,
);
export const IconRectangle = stroke(<Rect x={4} y={6} width={16} height={12} rx={2} />);
export const IconTextTool = stroke(<Path d="M5 6V4h14v2M12 4v16M9 20h6" />);
/**
 * The shaft starts at the tip of the head, (4, 9).
 */
export const IconUndo = stroke(
  <>
    <Path d="M9 14 4 9l5-5" />
    <Path d="M4 9h10a6 6 0 0 1 0 12h-3" />
  </>,
);
/**
 * The arc ends at (20, 9), the corner of the arrow head, so the two must move together.
 */
export const IconRefresh = stroke(
  <>
    <Path d="M20 11.5A8 8 0 1 1 17.6 6L20 9" />
    <Path d="M20 4v5h-5" />
  </>,
);
/**
 * The three pips lie on the diagonal, 3.5 units apart in each direction. They take the icon's
 * colour, while a `fill` colours only the face of the die.
 */
export const IconDice = stroke((color) => (
  <>
    <Rect x={3.5} y={3.5} width={17} height={17} rx={4} />
    {dot(8.5, 8.5, 1.4, color)}
    {dot(12, 12, 1.4, color)}
    {dot(15.5, 15.5, 1.4, color)}
  </>
));
export const IconPencil = stroke(
  <>
    <Path d="M4 20h4L19.5 8.5a2.12 2.12 0 0 0-3-3L4 18z" />
    <Path d="m14.5 6.5 3 3" />
  </>,
);
export const IconTrash = stroke(<Path d="M4 7h16M9 7V4.5h6V7M6.5 7l1 13h9l1-13" />);
export const IconBookmark = stroke(<Path d="M7 4h10v16l-5-3.5L7 20z" />);
export const IconInbox = stroke(
  <>
    <Path d="M5.4 5.5h13.2L20 13v4a2 2 0 0 1-2 2H6a2 2 0 0 1-2-2v-4z" />
    <Path d="M4 13h4l1.5 2.5h5L16 13h4" />
  </>,
);
export const IconStar = stroke(
  <Path d="m12 3 2.7 5.6 6.1.8-4.5 4.2 1.1 6.1-5.4-2.9-5.4 2.9 1.1-6.1-4.5-4.2 6.1-.8z" />,
);
export const IconHeart = stroke(
  <Path d="M12 20.5c-4-3-8.5-6.7-8.5-11.2A4.4 4.4 0 0 1 12 7a4.4 4.4 0 0 1 8.5 2.3c0 4.5-4.5 8.2-8.5 11.2z" />,
);
/**
 * The eyes are spots made by round line ends, as in `IconInfo`, so they grow with `strokeWidth`.
 */
export const IconNeutralFace = stroke(
  <>
    <Circle cx={12} cy={12} r={8.5} />
    <Path d="M9 9.5h.01M15 9.5h.01M8.5 15h7" />
  </>,
);
export const IconSleep = stroke(
  <>
    <Path d="M20.5 14.5a8.5 8.5 0 1 1-11-11 7 7 0 0 0 11 11z" />
    <Path d="M14 7h3l-3 3h3" />
  </>,
);
/**
 * The shackle starts and ends at y = 10, the top edge of the body.
 */
export const IconLock = stroke(
  <>
    <Rect x={4} y={10} width={16} height={10} rx={2.5} />
    <Path d="M8 10V7a4 4 0 0 1 8 0v3" />
  </>,
);
export const IconMegaphone = stroke(<Path d="M9 3h6l1 6H8zM6 9l1.5 6h9L18 9M12 17v5" />);
/**
 * The arrows point the opposite way to those of `IconSwitch`: the upper one left, the lower one
 * right.
 */
export const IconMergeArrows = stroke(
  <>
    <Path d="M17 7H7m3-3L7 7l3 3" />
    <Path d="M7 17h10m-3-3 3 3-3 3" />
  </>,
);
/**
 * Has corners of its own, which lie one unit further in than `scanCorners`.
 */
export const IconQrFrame = stroke(
  <>
    <Path d="M4 8V6a2 2 0 0 1 2-2h2M16 4h2a2 2 0 0 1 2 2v2M20 16v2a2 2 0 0 1-2 2h-2M8 20H6a2 2 0 0 1-2-2v-2" />
    <Path d="M7 12h10" />
  </>,
);

/** The one filled mark: two speech bubbles with their eyes cut out. */
export const IconWeChat = ({ size = 20, color = '#1FAF38' }: Pick<IconProps, 'size' | 'color'>) => (
  <Svg width={size} height={size} viewBox="0 0 24 24">
    <Path
      fill={color}
      fillRule="evenodd"
      d="M16.2 9.35C16.1 5.85 12.9 3 9 3 5 3 1.8 5.8 1.8 9.2c0 2 1.1 3.75 2.75 4.9L3.9 16.4l2.5-1.35c.9.3 1.9.4 2.95.34a5.8 5.8 0 0 1-.1-.9c0-2.9 3.1-5.2 6.95-5.14zM6.7 8.3a1 1 0 1 1 0-2 1 1 0 0 1 0 2zM11.3 8.3a1 1 0 1 1 0-2 1 1 0 0 1 0 2zM16.1 10.1c3.3 0 6 2.25 6 5.05 0 1.65-.9 3.1-2.35 4.05l.55 1.9-2.1-1.1a7.3 7.3 0 0 1-2.1.3c-3.3 0-6-2.3-6-5.1s2.7-5.1 6-5.1zM14.1 14.4a.85.85 0 1 0 0-1.7.85.85 0 0 0 0 1.7zM18.1 14.4a.85.85 0 1 0 0-1.7.85.85 0 0 0 0 1.7z"
    />
  </Svg>
);
