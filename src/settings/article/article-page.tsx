/*
 * Draws a scrolling article page: the picture, the text and, if the article has a link for it, a
 * card that leads elsewhere. The page component gets its article from `useAppContent`, which runs
 * the `load` prop, and tells undefined (still waiting or failed) from null (gone) and from an
 * article to draw. Scrolling feeds a single flag, which switches the capsule action and covers the
 * strip behind the clock. The text part draws from its props alone, while the card asks the auth
 * config for the account name by itself.
 */
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Pressable, ScrollView, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { cachedAuthConfig, openInAppPage } from '@/api/auth-config';
import { coverUri } from '@/api/covers';
import { type Article } from '@/api/wire/content';
import { unbroken } from '@/lib/unbroken';
import { leavePageOr } from '@/ui/leave-page';
import { BackButton } from '@/ui/back-button';
import { BrandLogo } from '@/ui/brand';
import { Image } from '@/ui/image';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useColumn } from '@/ui/use-column';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { readMinutes } from './blocks';
import { RichText } from './rich-text';
import { useAppContent } from './use-app-content';

/**
 * When the page is scrolled further down than this, the capsule leads to the top instead of back.
 */
const FAR_DOWN = 480;
/**
 * An upper bound, as the picture takes at most half the window: a window 700 high gives 350, one
 * 900 high gives 400.
 */
const HERO_HEIGHT = 400;

interface ArticlePageProps {
  /**
   * Names the page action and the loaded content alike, so it must differ between articles. A
   * changed key hides the former article and starts a new load.
   */
  pageKey: string;
  /**
   * Calls `receive` with the article, perhaps first with an older one, or with null if it is gone.
   */
  load: (lang: 'zh' | 'en', receive: (article: Article | null) => void) => Promise<void>;
  /**
   * Puts the logo and a fixed line above the title, in place of the article's own kicker.
   */
  about?: boolean;
}

const leave = () => leavePageOr('/(tabs)/settings');

/** A longer piece to read, under its picture. */
export function ArticlePage({ pageKey, load, about = false }: ArticlePageProps) {
  // The `aboutPage` strings serve every article here, not just the about page.
  const { aboutPage: t, common } = useStrings();
  const s = useStyles();
  const c = useColors();
  const { top } = useSafeAreaInsets();
  // Goes into the bottom padding of the scrolled content, so that the last lines can be scrolled
  // clear of the capsule.
  const below = useCapsuleInset();
  const { height } = useWindowDimensions();
  const { margin } = useColumn();
  const scroller = useRef<ScrollView>(null);
  // After a failure `article` is undefined as well, so the spinner below has to check `failed`
  // too, or it would turn beside the error text.
  const { data: article, failed } = useAppContent(load, pageKey);
  // Holds a flag and not the offset, so that scrolling redraws the page when the limit is crossed
  // and not for each event.
  const [isFarDown, setFarDown] = useState(false);

  // The key stays the same in both cases, while label, icon and handler change together. At an
  // offset of 480 the capsule still leads back, at 481 it leads to the top.
  usePageAction({
    key: pageKey,
    ...(isFarDown
      ? {
          label: t.toTop,
          icon: 'up',
          // The ref is read at the press, since it is still null while the page renders for the
          // first time.
          onPress: () => scroller.current?.scrollTo({ y: 0, animated: true }),
        }
      : { label: common.back, icon: 'back', onPress: leave }),
  });

  // Also decides the layout. Without a picture the back button takes a row of its own and the
  // sheet isn't pulled up.
  const hero = article?.hero ? coverUri(article.hero) : null;
  // Part of the scrolled content, so it moves away with the picture. Over a picture it is absolute
  // and takes no height; without one `backRow` returns it to the flow, where it pushes the text,
  // the spinner or the message down.
  const back = (
    <View style={[s.back, { top: top + 8, left: margin }, !hero && s.backRow]}>
      <BackButton onPress={leave} />
    </View>
  );
  return (
    <View style={s.page}>
      <ScrollView
        ref={scroller}
        scrollEventThrottle={32}
        onScroll={({ nativeEvent }) => setFarDown(nativeEvent.contentOffset.y > FAR_DOWN)}
        contentContainerStyle={{ paddingBottom: below + 24 }}
      >
        {hero && (
          <Image
            source={{ uri: hero }}
            contentFit="cover"
            // A wide window shows only a strip of the picture. The faces stand below its middle.
            contentPosition={{ top: '70%' }}
            cachePolicy="memory-disk"
            transition={200}
            style={[s.hero, { height: Math.min(HERO_HEIGHT, height / 2) }]}
          />
        )}
        {back}
        {article === undefined && !failed && (
          <ActivityIndicator color={c.accent} style={s.waiting} />
        )}
        {failed && <Text style={[s.told, s.waiting]}>{t.loadFailed}</Text>}
        {article === null && <Text style={[s.told, s.waiting]}>{t.gone}</Text>}
        {article && (
          <View style={[s.sheet, hero && s.overHero]}>
            <ArticleText article={article} about={about} />
          </View>
        )}
      </ScrollView>
      {/* The picture reaches under the phone's clock, the text must not. */}
      {isFarDown && <View style={[s.behindClock, { height: top }]} />}
    </View>
  );
}

function ArticleText({ article, about }: { article: Article; about: boolean }) {
  const { aboutPage: t } = useStrings();
  const s = useStyles();
  // An absent body counts as empty, which gives no blocks and a reading time of one minute.
  const { title, kicker, signature, date, body = '', mp_url } = article;
  // Signature and date may be absent or blank. They are dropped before the join, so that no
  // separator stands next to nothing: with a date alone, the line is the date, one dot and the
  // reading time.
  const facts = [signature, date, t.readMinutes(readMinutes(body))].filter((fact) => fact?.trim());
  return (
    <>
      {about ? (
        <View style={s.kickerRow}>
          <BrandLogo style={s.logo} />
          <Text style={s.kicker}>{t.kicker}</Text>
        </View>
      ) : (
        !!kicker && <Text style={[s.kicker, s.kickerRow]}>{kicker}</Text>
      )}
      <Text accessibilityRole="header" style={s.title}>
        {title}
      </Text>
      <Text style={s.meta}>{unbroken(facts.join(' · '))}</Text>
      <RichText source={body} variant="article" numbered />
      {!!mp_url && <ElsewhereCard url={mp_url} />}
    </>
  );
}

/** Links to the same article on the makers' WeChat account, which tells more of the story. */
function ElsewhereCard({ url }: { url: string }) {
  const { aboutPage: t } = useStrings();
  const s = useStyles();
  const toast = useToast();
  // Stays empty until the config arrives, and also if it fails or names no account. The card then
  // uses the wording without a name.
  const [account, setAccount] = useState('');
  // Runs once for each mounted card. A failure is swallowed because the name is an extra and the
  // link works without it.
  useEffect(() => {
    cachedAuthConfig().then(
      (config) => setAccount(config?.contact?.wechat_mp ?? ''),
      () => undefined,
    );
  }, []);
  // A failure ends in a toast and not in a rejection, which is why the button may drop the promise
  // with `void`.
  const open = () => openInAppPage(url).catch(() => toast.show(t.openFail, 'error'));
  return (
    <View style={s.card}>
      <Text style={s.cardTitle}>{t.mpTitle}</Text>
      <Text style={s.cardText}>{account ? t.mpSubNamed(account) : t.mpSub}</Text>
      <Pressable accessibilityRole="link" onPress={() => void open()} style={s.button}>
        <Text style={s.buttonLabel}>{t.mpOpen}</Text>
      </Pressable>
    </View>
  );
}

/**
 * `overHero` pulls the sheet 36 up over the picture, so that its round corners show against it;
 * the sheet needs its own ground colour to cover what lies below. `back` has a `zIndex` because
 * the sheet and the picture are drawn after or around it. In `hero`, the zero padding must follow
 * the spread of `Column` to win over any padding in there.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  behindClock: { position: 'absolute', top: 0, left: 0, right: 0, backgroundColor: c.ground },
  hero: { ...Column, paddingHorizontal: 0, backgroundColor: c.coverPlaceholder },
  back: { position: 'absolute', zIndex: 1 },
  backRow: { position: 'relative', marginBottom: 26 },
  waiting: { marginTop: 80 },
  told: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink3,
  },
  sheet: { ...Column, paddingHorizontal: 24, backgroundColor: c.ground },
  overHero: { marginTop: -36, paddingTop: 30, borderTopLeftRadius: 24, borderTopRightRadius: 24 },
  kickerRow: { flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: 14 },
  logo: { width: 32, height: 32 },
  kicker: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accentText },
  title: { fontFamily: Font.bold, fontSize: 30, lineHeight: 40, color: c.ink },
  meta: {
    marginTop: 12,
    marginBottom: 26,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
  card: {
    gap: 6,
    marginTop: 40,
    padding: 18,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
  },
  cardTitle: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 23, color: c.ink },
  cardText: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  button: {
    alignSelf: 'flex-start',
    minHeight: 42,
    justifyContent: 'center',
    marginTop: 8,
    paddingHorizontal: 18,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  buttonLabel: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
}));
