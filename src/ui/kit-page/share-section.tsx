import { useState } from 'react';
import { View } from 'react-native';

import { EmptyStateArt } from '../empty-state-art';
import { CoverThumb } from '../cover-thumb';
import { pickAvatar } from '../pick-avatar';
import { ShareSheet, useShareCardWidth } from '../share-sheet';
import { Avatar } from '../avatar';
import { Switch } from '../switch';
import { Text } from '../text';
import { Font, Radius, Space, useColors } from '../theme';
import { useUiLang } from '../use-strings';
import { COVER } from './book-section';
import { Steps } from './steps';

export function ShareSection() {
  const lang = useUiLang();
  const [open, setOpen] = useState(false);
  const [covers, setCovers] = useState(true);
  const [photo, setPhoto] = useState<string | null>(null);
  const pick = async () => {
    const picked = await pickAvatar('library');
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
        title="A week of reading"
        meta="12–18 May"
        toggles={<Switch accessibilityLabel="covers" value={covers} onValueChange={setCovers} />}
      >
        <WeekCard covers={covers} />
      </ShareSheet>
    </View>
  );
}

function WeekCard({ covers }: { covers: boolean }) {
  const c = useColors();
  const width = useShareCardWidth();
  return (
    <View style={{ width, padding: 24, gap: 18, backgroundColor: c.ground }}>
      <Text style={{ fontFamily: Font.bold, fontSize: 26, color: c.ink }}>Mia read 7 books</Text>
      <Text style={{ fontFamily: Font.medium, fontSize: 15, color: c.ink3 }}>
        小乐也一起读了三本
      </Text>
      {covers && (
        <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 10 }}>
          {[1, 2, 3, 4, 5].map((at) => (
            <CoverThumb key={at} uri={at % 3 ? COVER : null} title="The fox" width={80} />
          ))}
        </View>
      )}
      <View style={{ padding: 20, borderRadius: Radius.card, backgroundColor: c.surface }}>
        <EmptyStateArt kind="log" />
      </View>
    </View>
  );
}
