/*
 * Draws covers, avatars and the child switcher in their different states, and asks two sample
 * questions through the platform dialog. The switcher's choice and the last answer are local
 * state. An answer travels from ask through String into the line of text at the bottom, so the
 * result of a dialog can be read on the page.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { ask } from '@/platform/dialog';

import { Avatar } from '../avatar';
import { ChildSwitcher } from '../child-switcher';
import { CoverThumb } from '../cover-thumb';
import { MIcon } from '../symbols';
import { Text } from '../text';
import { Space, useColors } from '../theme';
import { useSamples } from './samples';
import { Steps } from './steps';

/**
 * A picture held in the code, so it needs no network. encodeURIComponent is needed because a bare
 * # in the colours would begin a URL fragment and cut the SVG short.
 */
export const COVER =
  'data:image/svg+xml,' +
  encodeURIComponent(
    `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 72 100"><path fill="#8BC37E" d="M0 0h72v100H0z"/><circle cx="36" cy="44" r="20" fill="#F7D296"/></svg>`,
  );
/**
 * One child without a photo and one with, so the switcher has to draw both cases.
 */
const CHILDREN = [
  { id: 'mia', name: 'Mia', avatar_url: null, birthday: '2021-04-02' },
  { id: 'leo', name: '小乐', avatar_url: COVER, birthday: '2019-08-12' },
];

export function BookSection() {
  const t = useSamples();
  const { ink3 } = useColors();
  // Starts on an id from CHILDREN. It may also become 'all', the id of the extra option, which
  // belongs to no child.
  const [child, setChild] = useState('mia');
  const [answer, setAnswer] = useState('');
  // The const assertion keeps answer and kind as literal types but also makes buttons readonly, so
  // both steps spread it into a new array for ask. The step with three buttons puts "move" ahead
  // of these two and leaves the text out.
  const question = {
    title: t.takeOff,
    text: t.logsStay,
    buttons: [
      { label: t.cancel, answer: 'cancel', kind: 'cancel' },
      { label: t.takeItOff, answer: 'remove', kind: 'destructive' },
    ],
  } as const;
  return (
    <View style={{ padding: Space.page, gap: 20 }}>
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-end', gap: 12 }}>
        <CoverThumb uri={COVER} title={t.title} width={100} />
        <CoverThumb uri="https://127.0.0.1:9/none.jpg" title={t.title} width={100} />
        <CoverThumb uri={null} title={t.title} width={100} pending />
        <CoverThumb uri={null} title={t.title} width={60} />
        <CoverThumb uri={COVER} title={t.title} width={30} radius={4} />
      </View>
      <View style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
        <Avatar name="Mia" />
        <Avatar name="Mia" selected size={40} />
        <Avatar name="小乐" size={40} />
        <Avatar name="Leo" size={40} photo={COVER} selected />
        <Avatar name="" size={40} />
        <Avatar name="All" size={40} icon={<MIcon name="libraryBooks" color={ink3} />} />
      </View>
      <View style={{ flexDirection: 'row' }}>
        <ChildSwitcher
          currentId={child}
          onSelect={setChild}
          extraOption={{ id: 'all', label: t.allChildren }}
          onManage={() => undefined}
        >
          {CHILDREN}
        </ChildSwitcher>
      </View>
      <Steps
        of={{
          'ask two': async () =>
            setAnswer(String(await ask({ ...question, buttons: [...question.buttons] }))),
          'ask three': async () =>
            setAnswer(
              String(
                await ask({
                  title: question.title,
                  buttons: [{ label: t.move, answer: 'move' }, ...question.buttons],
                }),
              ),
            ),
        }}
      />
      <Text>{answer}</Text>
    </View>
  );
}
