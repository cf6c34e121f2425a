/*
 * Shows the full-screen layer where photos of a book are taken or picked, ordered and sent. The
 * outer component watches openings and drops the kept photos when the user cancels or submits; the
 * inner page draws everything from usePageShots. The variant chooses the texts and, for
 * identifying, adds the slots and the step line. Photos leave through sentShots, which turns the
 * collection into the list that the caller gets.
 */
import { useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type UiStrings } from '@/strings';
import { CapsuleButton, CapsuleSplit, FloatingCapsule, FloatingCapsuleInset } from '@/ui/capsule';
import { FadeLayer } from '@/ui/fade-layer';
import { IconCamera, IconCheck, IconChevronRight } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useColors, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { CoverCropper } from '../cover/cover-cropper';
import { forgetShots } from './kept-shots';
import { ShotGrid } from './shot-grid';
import { ShotSlots } from './shot-slots';
import { sentShots, type SentQuad, type ShotsVariant } from './shots';
import { type PageShots, usePageShots } from './use-page-shots';

interface PageShotsLayerProps {
  bookId: string;
  visible: boolean;
  /** The most photos, all kinds together. */
  max: number;
  /**
   * Chooses the texts and, together with the book's id, the place where unfinished photos are
   * kept.
   */
  variant: ShotsVariant;
  onCancel: () => void;
  /** The caller hides the layer. `quads` holds the corners of a cover that is still askew. */
  onSubmit: (uris: string[], quads?: SentQuad[]) => void;
}

/**
 * Collects photos of a book, puts them in order and hands them over. Each opening starts empty, unless
 * the app had to end while the photos were being taken.
 */
export function PageShotsLayer({ visible, onCancel, onSubmit, ...props }: PageShotsLayerProps) {
  const { ground } = useColors();
  // `count` is the key of the page below, so a new count mounts a fresh page with empty state.
  const [openings, setOpenings] = useState({ visible, count: 0 });
  // Setting state during render makes React render again at once, before the children, so an old
  // page never flashes up. Only opening adds to the count: from 0, opening gives 1, closing leaves
  // 1 and the next opening gives 2. The page thus keeps its photos while the layer fades out.
  if (openings.visible !== visible) {
    setOpenings({ visible, count: openings.count + Number(visible) });
  }
  // Runs on cancel and on submit, and nobody waits for it, so the rejection is caught here. An app
  // that simply ends calls neither, which is why its photos are still there at the next opening.
  const forget = () => void forgetShots(props.bookId, props.variant).catch(() => undefined);
  const cancel = () => {
    forget();
    onCancel();
  };
  const submit: typeof onSubmit = (...photos) => {
    forget();
    onSubmit(...photos);
  };
  return (
    <FadeLayer visible={visible} onBack={cancel} color={ground}>
      <PageShotsPage key={openings.count} onCancel={cancel} onSubmit={submit} {...props} />
    </FadeLayer>
  );
}

/** What the page says, for each thing that can be photographed. */
function textsOf(t: UiStrings, variant: ShotsVariant, { next, missing }: PageShots['standing']) {
  // The texts of all variants are built on each call and one is picked at the end, so each entry
  // has to cope with any standing, even one that belongs to another variant.
  const { pageEvidence: p, setIsbn } = t;
  const pages = { shoot: p.shoot, needed: p.needMore(missing), send: p.submit };
  const list = { needed: p.catalogNeed, send: p.submit };
  // When identifying, the camera button names the slot that comes next. With `next` null it falls
  // back to another page.
  const slots = { cover: p.shootCover, colophon: p.shootColophon, page: p.shootPage };
  return {
    pages: { title: p.sheetTitle, body: p.sheetBody, ...pages },
    first: { title: p.firstTitle, body: p.firstBody, ...pages },
    identify: {
      title: p.identifyTitle,
      body: p.identifyBody,
      shoot: slots[next ?? 'page'],
      needed: p.identifyNeed,
      send: p.identifySubmit,
    },
    catalog: { title: p.catalogTitle, body: p.catalogBody, shoot: p.shootCatalog, ...list },
    box: {
      title: setIsbn.boxShootTitle,
      body: setIsbn.boxShootBody,
      shoot: setIsbn.shootBox,
      ...list,
    },
  }[variant];
}

function PageShotsPage({
  bookId,
  max,
  variant,
  onCancel,
  onSubmit,
}: Omit<PageShotsLayerProps, 'visible'>) {
  const t = useStrings();
  const { pageEvidence: p } = t;
  const s = useStyles();
  const c = useColors();
  const insets = useSafeAreaInsets();
  // Owns the photos, the standing, the cropper's state and the error; the page only reads them and
  // calls its methods.
  const taking = usePageShots(bookId, variant, max);
  const { shots, standing, crop, error } = taking;
  // The grid sets this through `onCarry`. Scrolling is off while it is true, so that the scroll
  // view doesn't take over the finger that moves a photo.
  const [carries, setCarries] = useState(false);
  const isIdentify = variant === 'identify';
  const texts = textsOf(t, variant, standing);
  // The colophon is checked first: with it the step reads as ready, even if there is no cover. A
  // cover alone asks for the colophon, and neither asks for the cover.
  const step = shots.colophon ? p.stepReady : shots.cover ? p.stepColophon : p.stepCover;
  // These two variants count only the pages against `max`; the others count the total of all
  // kinds.
  const isCounted = variant === 'pages' || variant === 'first';
  // Reordering makes sense from two pages on, and its hint then takes the place of the one about
  // cropping.
  const hint =
    shots.pages.length > 1 ? p.reorderHint : isIdentify && shots.cover ? p.cropHint : null;

  // Only identifying passes corners along; for the other variants the caller gets `quads` as
  // undefined.
  const submit = () => {
    const { uris, quads } = sentShots(shots);
    if (isIdentify) onSubmit(uris, quads);
    else onSubmit(uris);
  };
  // When the collection is full, the two photo buttons are dimmed but still call `add`, which
  // decides what happens. The cropper appears as soon as `crop` is set and shows that it is
  // loading until `crop.raw` arrives; until then its address is null and its size 0 by 0.
  return (
    <View style={[s.page, { paddingTop: insets.top }]}>
      <ScrollView scrollEnabled={!carries} contentContainerStyle={s.content}>
        <Text accessibilityRole="header" style={s.title}>
          {texts.title}
        </Text>
        <Text style={s.body}>{texts.body}</Text>
        <Text style={s.privacy}>{p.sheetPrivacy}</Text>
        {isIdentify && (
          <>
            <View style={s.step}>
              {shots.colophon ? (
                <IconCheck size={15} color={c.tintInk} />
              ) : (
                <IconChevronRight size={15} color={c.tintInk} />
              )}
              <Text style={s.stepText}>{step}</Text>
            </View>
            <ShotSlots taking={taking} />
          </>
        )}
        <Text style={s.count}>
          {isCounted ? p.shotCount(shots.pages.length, max) : p.identifyCount(standing.total, max)}
        </Text>
        {!!error && (
          <Text accessibilityRole="alert" style={s.error}>
            {error}
          </Text>
        )}
        {hint && <Text style={s.hint}>{hint}</Text>}
        <ShotGrid
          pages={shots.pages}
          onDrop={taking.dropPage}
          onReorder={taking.reorder}
          onCarry={setCarries}
        />
      </ScrollView>
      <View
        style={[s.buttons, { marginBottom: FloatingCapsuleInset + Math.max(16, insets.bottom) }]}
      >
        <Pressable
          accessibilityRole="button"
          onPress={() => taking.add('camera')}
          style={[s.button, s.shoot, standing.full && s.full]}
        >
          <IconCamera size={18} color={c.onAccent} />
          <Text numberOfLines={2} style={[s.buttonLabel, s.shootLabel]}>
            {standing.full ? p.full(max) : texts.shoot}
          </Text>
        </Pressable>
        <Pressable
          accessibilityRole="button"
          onPress={() => taking.add('library')}
          style={[s.button, standing.full && s.full]}
        >
          <MIcon name="image" size={18} color={c.ink2} />
          <Text numberOfLines={2} style={s.buttonLabel}>
            {p.pick}
          </Text>
        </Pressable>
      </View>
      <FloatingCapsule>
        <CapsuleSplit dismiss={{ label: t.common.cancel, icon: 'close', onPress: onCancel }}>
          <CapsuleButton
            label={standing.ready ? texts.send : texts.needed}
            icon="check"
            disabled={!standing.ready}
            onPress={submit}
          />
        </CapsuleSplit>
      </FloatingCapsule>
      <CoverCropper
        visible={!!crop}
        loading={!!crop && !crop.raw}
        uri={crop?.raw?.uri ?? null}
        width={crop?.raw?.width ?? 0}
        height={crop?.raw?.height ?? 0}
        initialQuad={crop?.initialQuad}
        isReEdit={crop?.isReEdit}
        onCancel={taking.cancelCrop}
        onConfirm={taking.confirmCrop}
      />
    </View>
  );
}

/**
 * `Column` is spread first in `content` and `buttons`, so the values after it win. In `buttons`
 * this matters for the row direction, which puts camera and library side by side with equal widths
 * through `flex: 1`.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1 },
  content: { ...Column, gap: 12, paddingHorizontal: 22, paddingTop: 24, paddingBottom: 24 },
  title: { fontFamily: Font.bold, fontSize: 24, lineHeight: 32, color: c.ink },
  body: { fontFamily: Font.regular, fontSize: 14.5, lineHeight: 22, color: c.ink2 },
  privacy: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  step: { flexDirection: 'row', alignItems: 'center', gap: 7, marginTop: 6 },
  stepText: {
    flex: 1,
    fontFamily: Font.semibold,
    fontSize: 14.5,
    lineHeight: 21,
    color: c.tintInk,
  },
  count: {
    marginTop: 6,
    fontFamily: Font.semibold,
    fontSize: 13.5,
    lineHeight: 19,
    color: c.ink2,
  },
  error: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20, color: c.danger },
  hint: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  buttons: { ...Column, flexDirection: 'row', gap: 8, paddingHorizontal: 22, paddingTop: 10 },
  button: {
    flex: 1,
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 7,
    borderRadius: Radius.pill,
    backgroundColor: wash(c, 0.07),
  },
  shoot: { backgroundColor: c.accent },
  full: { opacity: 0.45 },
  buttonLabel: {
    flexShrink: 1,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 19,
    color: c.ink2,
  },
  shootLabel: { color: c.onAccent },
}));
