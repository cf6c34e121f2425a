/*
 * Opens the share sheet on a sample week card and tries out the avatar picker. The section owns
 * the state for both: the covers switch sits among the sheet's toggles and the card among its
 * children, so the flag is kept above them and passed down. A picked photo goes into the large
 * avatar on the page, not into the card.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { EmptyStateArt } from '../empty-state-art';
import { CoverThumb } from '../cover-thumb';
import { pickAvatar } from '../pick-avatar';
import { ShareSheet, useShareCardWidth } from '../share-sheet';
import { Avatar } from '../avatar';
import { Switch } from '../switch';
import { Text } from '../text';
import { Font, Radius, Space, themedStyles } from '../theme';
import { useUiLang } from '../use-strings';
import { COVER } from './book-section';
import { useSamples } from './samples';
import { Steps } from './steps';

export function ShareSection() {
  const t = useSamples();
  const lang = useUiLang();
  const [open, setOpen] = useState(false);
  const [covers, setCovers] = useState(true);
  // Null until a photo is picked; the avatar then has only the name to go by.
  const [photo, setPhoto] = useState<string | null>(null);
  const pick = async () => {
    const picked = await pickAvatar('library');
    // Only an 'ok' result carries a picture to use. With any other kind the earlier photo stays.
    // The prefix turns the bare base64 into a URI that an image can load.
    if (picked.kind === 'ok') setPhoto(`data:image/jpeg;base64,${picked.base64}`);
  };
  return (
    <View style={{ padding: Space.page, gap: 16 }}>
      <Steps of={{ share: () => setOpen(true), 'pick an avatar': pick }} />
      <Avatar name="Mia" size={96} photo={photo} />
      <ShareSheet
        visible={open}
        onClose={() => setOpen(false)}
        uiLang={lang}
        title={t.week}
        meta={t.weekDates}
        toggles={<Switch accessibilityLabel="covers" value={covers} onValueChange={setCovers} />}
      >
        <WeekCard covers={covers} />
      </ShareSheet>
    </View>
  );
}

/**
 * The covers are left out altogether when the flag is off, so the card gets shorter. Of the five,
 * at % 3 is 0 only for 3: the third has no picture and shows the fallback, the others show COVER.
 */
function WeekCard({ covers }: { covers: boolean }) {
  const t = useSamples();
  const s = useStyles();
  // Taken from the share sheet's own hook, so the card follows the width that the sheet works
  // with.
  const width = useShareCardWidth();
  return (
    <View style={[s.card, { width }]}>
      <Text style={s.title}>{t.weekRead}</Text>
      <Text style={s.text}>{t.weekAlso}</Text>
      {covers && (
        <View style={s.covers}>
          {[1, 2, 3, 4, 5].map((at) => (
            <CoverThumb key={at} uri={at % 3 ? COVER : null} title={t.title} width={80} />
          ))}
        </View>
      )}
      <View style={s.picture}>
        <EmptyStateArt kind="log" />
      </View>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  card: { padding: 24, gap: 18, backgroundColor: c.ground },
  title: { fontFamily: Font.bold, fontSize: 26, color: c.ink },
  text: { fontFamily: Font.medium, fontSize: 15, color: c.ink3 },
  covers: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  picture: { padding: 20, borderRadius: Radius.card, backgroundColor: c.surface },
}));
