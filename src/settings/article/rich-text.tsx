/*
 * Turns the marked-up text of an article or an answer into views. `parseBlocks` cuts the source
 * into blocks, the outer component picks the gap above each one, and the block view chooses the
 * look by kind. Text goes on to the spans component, which sets the bold parts, and images go to
 * the picture component, which learns the true proportions once the file has loaded.
 */
import { useState } from 'react';
import { useWindowDimensions, View } from 'react-native';

import { coverUri } from '@/api/covers';
import { Image } from '@/ui/image';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

import { type Block, boldSpans, parseBlocks } from './blocks';

interface RichTextProps {
  source: string;
  /** Large and wide for articles, compact for answers. */
  variant: 'article' | 'answer';
  /**
   * Puts the heading's count before it in two digits, such as 03.
   */
  numbered?: boolean;
}

/**
 * The space above a block, by its own kind and not by what precedes it. The first block gets none:
 * a heading and then a paragraph in an article have 0 and 16. A new kind of block needs an entry
 * in both rows.
 */
const GAPS = {
  article: { p: 16, h: 34, quote: 30, img: 18 },
  answer: { p: 12, h: 20, quote: 30, img: 18 },
};

/** Draws an article or a help text. */
export const RichText = ({ source, variant, numbered = false }: RichTextProps) => (
  <View>
    {parseBlocks(source).map((block, at) => (
      <BlockView
        key={at}
        block={block}
        isArticle={variant === 'article'}
        numbered={numbered}
        gap={at > 0 ? GAPS[variant][block.kind] : 0}
      />
    ))}
  </View>
);

interface BlockViewProps {
  block: Block;
  isArticle: boolean;
  numbered: boolean;
  gap: number;
}

function BlockView({ block, isArticle, numbered, gap }: BlockViewProps) {
  const s = useStyles();
  const marginTop = gap;
  switch (block.kind) {
    case 'h':
      return (
        <View style={[s.headingRow, { marginTop }]}>
          {numbered && <Text style={s.ordinal}>{String(block.n).padStart(2, '0')}</Text>}
          <Text accessibilityRole="header" style={[s.heading, isArticle && s.articleHeading]}>
            {block.text}
          </Text>
        </View>
      );
    // The large sign is an ornament and is hidden from screen readers, which read just the quoted
    // text.
    case 'quote':
      return (
        <View style={{ marginTop }}>
          <Text aria-hidden style={s.mark}>
            “
          </Text>
          <Spans text={block.text} style={[s.quote, isArticle && s.articleQuote]} />
        </View>
      );
    case 'img':
      return <Picture url={block.url} caption={block.caption} gap={gap} />;
    // Only 'p' is left here, so `block.text` is known to exist.
    default:
      return (
        <Spans text={block.text} style={[s.paragraph, isArticle && s.articleText, { marginTop }]} />
      );
  }
}

function Spans({
  text,
  style,
}: {
  text: string;
  style: React.ComponentProps<typeof Text>['style'];
}) {
  const s = useStyles();
  // Splitting at a captured group puts the bold parts at odd places: "a **b** c" gives "a ", "b"
  // and " c". The inner texts inherit size and line height from the outer one, so `bold` sets just
  // family and colour.
  return (
    <Text style={style}>
      {boldSpans(text).map((span, at) =>
        at % 2 === 1 ? (
          <Text key={at} style={s.bold}>
            {span}
          </Text>
        ) : (
          span
        ),
      )}
    </Text>
  );
}

/**
 * Width to height, used until the picture has loaded, so that room is kept for it from the start.
 */
const USUAL_RATIO = 1.6;

function Picture({ url, caption, gap }: { url: string; caption: string; gap: number }) {
  const s = useStyles();
  const [ratio, setRatio] = useState(USUAL_RATIO);
  // Limits the height by way of the width. In a window 800 high this is 400: a ratio of 0.5 allows
  // a width of 200, while 1.6 allows 640, which a narrow phone doesn't reach.
  const highest = useWindowDimensions().height / 2;
  const uri = coverUri(url);
  // Returns before the outer view, so that a picture without an address leaves no gap or caption
  // either.
  if (!uri) return null;
  return (
    <View style={{ marginTop: gap }}>
      <Image
        accessibilityLabel={caption}
        source={{ uri }}
        contentFit="cover"
        cachePolicy="memory-disk"
        transition={150}
        onLoad={({ source: { width, height } }) => {
          // A zero would make the ratio zero, infinite or not a number, so the usual one stays in
          // that case.
          if (width > 0 && height > 0) setRatio(width / height);
        }}
        style={[s.picture, { aspectRatio: ratio, maxWidth: ratio * highest }]}
      />
      {!!caption && <Text style={s.caption}>{caption}</Text>}
    </View>
  );
}

/**
 * The `article` styles change sizes alone and must come after their base style in the arrays;
 * family and colour stay those of the base.
 */
const useStyles = themedStyles((c) => ({
  paragraph: { fontFamily: Font.regular, fontSize: 15, lineHeight: 26, color: c.ink2 },
  articleText: { fontSize: 16.5, lineHeight: 30 },
  bold: { fontFamily: Font.semibold, color: c.ink },
  headingRow: { flexDirection: 'row', alignItems: 'baseline', gap: 12 },
  ordinal: {
    fontFamily: Font.bold,
    fontSize: 28,
    lineHeight: 34,
    fontVariant: ['tabular-nums'],
    color: c.accent,
  },
  heading: { flex: 1, fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  articleHeading: { fontSize: 21, lineHeight: 28 },
  mark: { height: 30, fontFamily: Font.bold, fontSize: 44, lineHeight: 44, color: c.accent },
  quote: { fontFamily: Font.semibold, fontSize: 17, lineHeight: 27, color: c.ink },
  articleQuote: { fontSize: 21, lineHeight: 33 },
  picture: {
    alignSelf: 'center',
    width: '100%',
    borderRadius: 16,
    backgroundColor: c.coverPlaceholder,
  },
  caption: {
    marginTop: 8,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.ink3,
  },
}));
