/*
 * Shows an issued statement at the size of the screen and shares it as a file. The token in the
 * route leads to a snapshot kept in memory; its layout decides between one phone card, shared as a
 * PNG, and A4 pages, shared as a PDF. The file is captured from the very views on display, through
 * refs, so they must be mounted before sharing. It is made on the first tap and kept for later
 * ones.
 */
import { useLocalSearchParams } from 'expo-router';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ScrollView, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type StatementSnapshot } from '@/api/statements';
import { useAction } from '@/lib/use-action';
import { mayShareNow, shareFile } from '@/platform/share';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { leavePageOr } from '@/ui/leave-page';
import { Text } from '@/ui/text';
import {
  Column,
  Font,
  ForcedScheme,
  Space,
  themedStyles,
  useCapsuleInset,
  WHITE,
} from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { A4_H, A4_W, StatementA4Page } from './a4-page';
import { paginate } from './pages';
import { PHONE_W, StatementPhone } from './phone-card';
import { fileOfCard, fileOfPages, type StatementFile } from './share-statement';
import { getSnapshot } from './snapshots';

/**
 * On a wide screen the page stops growing here.
 */
const WIDEST = 420;

const leave = () => leavePageOr('/(tabs)/logs');

/**
 * An issued statement, ready to be shared. After a restart of the app it is gone, and the page
 * closes.
 */
export function StatementPreviewScreen() {
  const { token } = useLocalSearchParams<{ token?: string }>();
  const snapshot = token ? getSnapshot(token) : null;
  // Leaving is navigation, so it has to wait until rendering is done; until then the screen draws
  // nothing.
  useEffect(() => {
    if (!snapshot) leave();
  }, [snapshot]);
  return snapshot && <Preview snapshot={snapshot} />;
}

/**
 * A component of its own, so that its hooks can count on a snapshot being there.
 */
function Preview({ snapshot }: { snapshot: StatementSnapshot }) {
  const s = useStyles();
  const { statement: t } = useStrings();
  const lang = useUiLang();
  const { top } = useSafeAreaInsets();
  const bottom = useCapsuleInset();
  const toast = useToast();
  const width = Math.min(WIDEST, useWindowDimensions().width - 2 * Space.page);
  const isPhone = snapshot.layout === 'phone';
  const pages = paginate(snapshot.rows);
  // One place for each A4 page, filled by the page's `ref`. React sets a place back to null when
  // its page unmounts, and `fileOfPages` then throws.
  const drawn = useRef<(View | null)[]>([]);
  const card = useRef<View>(null);

  // Kept in a ref, since the finished file itself changes nothing on the screen.
  const file = useRef<StatementFile>(null);
  const [isReady, setReady] = useState(false);
  const makeFile = () => {
    const name = `${t.title}-${snapshot.serial}`;
    return isPhone
      ? fileOfCard(card, name)
      : fileOfPages(drawn.current.slice(0, pages.length), pages.length, name);
  };
  const share = useAction(async () => {
    // If making the file fails, the ref stays null and the next tap tries again. Once it is there,
    // a tap goes straight on to sharing, which is what the second tap after `setReady` relies on.
    file.current ??= await makeFile();
    // On a slow phone, making the file may take so long that the browser waits for another tap.
    if (!mayShareNow()) return setReady(true);
    const { uri, type, name } = file.current;
    const shared = await shareFile(uri, type, { name });
    if (!shared) toast.show(t.shareUnavailable, 'error');
  });
  const label = isReady ? t.shareReady : isPhone ? t.shareImage : t.sharePdf;
  usePageAction({
    key: 'statement-preview',
    // Sharing is all that the page is for, so no open question of the capsule may take the place of
    // this button.
    urgent: true,
    label: share.busy ? t.sharing : label,
    icon: 'share',
    busy: share.busy,
    onPress: share.run,
  });
  const meta = isPhone ? t.previewMetaPhone : t.previewMetaA4(pages.length);
  return (
    <View style={[s.page, { paddingTop: top + 10 }]}>
      <View style={s.head}>
        <SubPageHeader title={t.previewTitle(snapshot.child_name)} onBack={leave} />
        <Text style={s.meta}>{`${meta} · ${t.doc.serial} ${snapshot.serial}`}</Text>
      </View>
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[s.content, { paddingBottom: 40 + bottom }]}
      >
        <ForcedScheme value="light">
          {isPhone ? (
            <Paper width={width} of={PHONE_W}>
              <StatementPhone ref={card} snapshot={snapshot} lang={lang} />
            </Paper>
          ) : (
            pages.map((rows, index) => (
              <Paper key={index} width={width} of={A4_W} height={A4_H}>
                <StatementA4Page
                  ref={(page) => void (drawn.current[index] = page)}
                  snapshot={snapshot}
                  rows={rows}
                  index={index}
                  count={pages.length}
                  lang={lang}
                />
              </Paper>
            ))
          )}
        </ForcedScheme>
      </ScrollView>
    </View>
  );
}

/**
 * `width` is the width on the screen. With `of` at 390 and `width` at 351 the scale is 0.9, so a
 * card 700 high takes up 630.
 */
interface PaperProps {
  width: number;
  /** The width in which the page is laid out. */
  of: number;
  /** If left out, the height is measured. */
  height?: number;
  children: ReactNode;
}

/** Shows a page as small as the screen needs it, while it keeps the size that it is shared in. */
function Paper({ width, of, height, children }: PaperProps) {
  const s = useStyles();
  // Undefined for the phone card until its first layout, and the frame has no set height so far. A
  // transform doesn't change the space a view takes up, so the frame needs the scaled height
  // explicitly. `onLayout` reports the height before scaling, and with a given `height` it sets
  // nothing.
  const [measured, setMeasured] = useState(height);
  const scale = width / of;
  return (
    <View style={[s.shadow, { width, height: measured && measured * scale }]}>
      <View style={s.paper}>
        <View
          onLayout={({ nativeEvent }) => height ?? setMeasured(nativeEvent.layout.height)}
          style={{ width: of, transformOrigin: 'top left', transform: [{ scale }] }}
        >
          {children}
        </View>
      </View>
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, gap: 6, paddingBottom: 8 },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  content: { alignItems: 'center', gap: 16, paddingTop: 16 },
  shadow: { borderRadius: 4, backgroundColor: WHITE, ...shadows.card },
  paper: { width: '100%', height: '100%', borderRadius: 4, overflow: 'hidden' },
}));
