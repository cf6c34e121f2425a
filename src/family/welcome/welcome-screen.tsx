/*
 * Leads a new user through naming themselves and adding children, with a consent step between when
 * it is needed. All form state lives in `WelcomeScreen`, so it outlasts the change of steps, and
 * the step components just report input. The page action runs the current step's work: `saveMe`
 * stores the user and picks the next step, `agree` moves on to the child form, and `finish` stores
 * child and relation. Those who joined another family branch off after the first step. The other
 * ways out go through `leave`, which ends the onboarding, starts a sync and returns to the tabs.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { Keyboard, Pressable, type TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { setDisplayName, setMyAvatar } from '@/api/account';
import { getCurrentChildId, setCurrentChildId } from '@/api/current-child';
import { errorText } from '@/api/errors';
import { setRelation } from '@/api/family';
import { fetchMe } from '@/api/session';
import { finishOnboarding, onboardingPending } from '@/lib/onboarding';
import { useAction } from '@/lib/use-action';
import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';
import { exitApp } from '@/platform/exit';
import { listChildren, upsertChild } from '@/store/children';
import { useLocalLoad } from '@/store/use-local-load';
import { sync } from '@/sync';
import { acceptChildProfileConsent, needsChildProfileConsent } from '@/sync/child-consent';
import { backToTabs } from '@/ui/navigation';
import { tell } from '@/ui/questions';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useCapsuleInset } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { TypingScroll } from '@/ui/typing-scroll';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { savedName } from '../child/child-form';
import { ChildProfileConsentPane } from '../child/consent-panes';
import { type OwnPhoto } from '../child/own-photo';
import { saveAvatar } from '../child/save-child';
import { BirthdaySheet } from './birthday-sheet';
import { KidStep, type NewChild, NO_CHILD } from './kid-step';
import { MeStep } from './me-step';
import { usePhotoChoice } from './photo-choice';
import { NO_RELATION, relationOf } from './relation-grid';

/**
 * Runs from 'me' to 'kid', with 'kidConsent' between them if consent is still needed. Going back
 * from either later step leads to 'me'.
 */
type Step = 'me' | 'kidConsent' | 'kid';

/**
 * Loads the user's own entry in the family. It is also loaded after each change that the user has
 * made to it. Otherwise the next sync would announce a newly chosen relation to them.
 */
const hearOfMyself = () =>
  fetchMe().then(
    ({ family, user_id }) => family.members.find(({ id }) => id === user_id),
    () => undefined,
  );

/** New users say who they are, and add their first children. */
export function WelcomeScreen() {
  const { welcome: t, settingsPage } = useStrings();
  const s = useStyles();
  const toast = useToast();
  const { top } = useSafeAreaInsets();
  const below = useCapsuleInset();
  const field = useRef<TextInput>(null);
  const photos = usePhotoChoice();
  // Read once and then kept, so the answer stays the same for as long as this screen is mounted.
  const [joined] = useState(() => onboardingPending()?.joined ?? false);
  const [step, setStep] = useState<Step>('me');
  // The nickname the service already has. It stays empty until loaded, or if loading fails, and
  // then any nickname counts as changed and is sent.
  const [known, setKnown] = useState('');
  const [name, setName] = useState('');
  const [photo, setPhoto] = useState<OwnPhoto | null>(null);
  const [nudged, setNudged] = useState(false);
  const [child, setChild] = useState<NewChild>(NO_CHILD);
  const { data: added = [] } = useLocalLoad(listChildren);
  const [relation, setRelationChoice] = useState(NO_RELATION);
  const [birthdayOpen, setBirthdayOpen] = useState(false);

  // `void` makes the effect return undefined. React would take a returned promise for a clean-up
  // function.
  useEffect(() => void hearOfMyself().then((me) => setKnown(me?.display_name ?? '')), []);

  // Saves nothing from the form: "later" and declining come straight here, while `finish` saves
  // first.
  const leave = () => {
    finishOnboarding();
    void sync();
    backToTabs(router);
  };

  const saveMe = useAction(async (live) => {
    const nickname = name.trim();
    // Spaces alone count as no nickname. The user is nudged and nothing is sent.
    if (!nickname) {
      setNudged(true);
      field.current?.focus();
      return;
    }
    // Not caught here, so a failure ends the run before the photo is sent or the step changes.
    if (nickname !== known) await setDisplayName(nickname);
    if (photo) {
      // A failed photo is told but does not hold the user up, as the photo is optional.
      await setMyAvatar(photo.base64).catch(() => toast.show(settingsPage.avatarFailed, 'error'));
    }
    const me = await hearOfMyself();
    // Time has passed in the calls above, so `live()` is asked before the screen changes, and
    // again before the step is set below.
    if (!live()) return;
    // After a reload, only the service still knows that the user has joined somebody else's family.
    if (joined || me?.role === 'member') {
      finishOnboarding();
      // Replaces this screen in the history, so going back does not return to the welcome.
      router.replace({ pathname: '/join-family', params: { fresh: '1' } });
      return;
    }
    const asks = await needsChildProfileConsent().catch(() => false);
    if (live()) setStep(asks ? 'kidConsent' : 'kid');
  });

  /** False when the user has begun to enter a child, but without a name. */
  const saveChild = async (): Promise<boolean> => {
    const called = savedName(child.name);
    // An untouched form is fine: there is nothing to save, and the user may go on without a child.
    if (!called && !child.birthday && !child.photo) return true;
    if (!called) {
      await tell(settingsPage.needName);
      return false;
    }
    const id = await upsertChild({ name: called, birthday: child.birthday });
    // The child is saved, so the form is emptied at once. A second press must not add it again.
    setChild(NO_CHILD);
    // The sheet edits the form that was just emptied, so it must not stay open over it.
    setBirthdayOpen(false);
    // The first child becomes the current one. Those added later leave that choice alone.
    if (!(await getCurrentChildId())) await setCurrentChildId(id);
    // `child` is still the value from the render that started this run, so its photo is at hand
    // although the form has been emptied. The photo comes after the child because it needs the id.
    if (!(await saveAvatar(id, child.photo))) toast.show(settingsPage.avatarFailed, 'error');
    return true;
  };
  const addAnother = useAction(async () => {
    // Stricter than `saveChild`, which accepts an empty form. Here that would make the press do
    // nothing without a word.
    if (!savedName(child.name)) await tell(settingsPage.needName);
    else await saveChild();
  });
  const finish = useAction(async () => {
    // A child without a name keeps the user on this step, and the relation is not sent yet.
    if (!(await saveChild())) return;
    const chosen = relationOf(relation);
    if (chosen) {
      // An error from `setRelation` is shown as a toast, and the screen is left all the same.
      await setRelation(chosen).then(hearOfMyself, (error) =>
        toast.show(errorText(error), 'error'),
      );
    }
    leave();
  });
  const agree = () => {
    acceptChildProfileConsent().catch(() => undefined);
    setStep('kid');
  };

  // One flag for the three actions, so that while one saves, the buttons of the others and the way
  // back are held too.
  const busy = saveMe.busy || addAnother.busy || finish.busy;
  const actions = {
    me: { label: t.next, icon: 'next', onPress: saveMe.run },
    kidConsent: { label: settingsPage.childProfileConsentAgree, icon: 'check', onPress: agree },
    kid: { label: t.start, icon: 'check', onPress: finish.run },
  } as const;
  usePageAction({
    key: `welcome-${step}`,
    tone: 'accent',
    // This button leads through the steps, so no open question of the capsule may take its place.
    urgent: true,
    busy,
    ...actions[step],
  });

  // Each path returns true, even while busy, when the press has no effect. `exitApp` may be absent
  // on a platform, and then nothing happens on the first step.
  const back = useHandler(() => {
    if (busy) return true;
    if (step === 'me') exitApp?.();
    else setStep('me');
    return true;
  });
  // Listens while the screen has focus. The result of `onBack` is returned as the clean-up, and
  // `useCallback` keeps the effect from running again on each render.
  useFocusEffect(useCallback(() => onBack(back), [back]));

  return (
    <View style={[s.page, { paddingTop: top }]}>
      <TypingScroll key={step} style={s.content} below={below}>
        <View aria-hidden style={s.progress}>
          <View style={[s.bar, s.lit]} />
          <View style={[s.bar, step !== 'me' && s.lit]} />
        </View>
        {step === 'me' && (
          <MeStep
            field={field}
            name={name}
            photo={photo?.uri ?? null}
            nudged={nudged}
            onName={(next) => {
              setName(next);
              // Uses the same trimming as `saveMe`, so typing spaces does not clear the nudge.
              if (next.trim()) setNudged(false);
            }}
            onPhoto={() => photos.choose(photo, setPhoto)}
          />
        )}
        {step === 'kidConsent' && (
          <>
            <ChildProfileConsentPane />
            <Pressable
              accessibilityRole="button"
              disabled={busy}
              hitSlop={12}
              onPress={leave}
              style={s.decline}
            >
              <Text style={s.declineLabel}>{settingsPage.childConsentDecline}</Text>
            </Pressable>
          </>
        )}
        {step === 'kid' && (
          <KidStep
            added={added}
            child={child}
            relation={relation}
            busy={busy}
            onChild={(part) => setChild((before) => ({ ...before, ...part }))}
            onPhoto={() =>
              photos.choose(child.photo, (next) =>
                setChild((before) => ({ ...before, photo: next })),
              )
            }
            onBirthday={() => {
              // The name field may still have the keyboard open, and the date wheel has no use for
              // it.
              Keyboard.dismiss();
              setBirthdayOpen(true);
            }}
            onAddAnother={addAnother.run}
            onRelation={setRelationChoice}
            onLater={leave}
          />
        )}
      </TypingScroll>
      {photos.element}
      <BirthdaySheet
        visible={birthdayOpen}
        birthday={child.birthday}
        onClose={() => setBirthdayOpen(false)}
        onDone={(birthday) => {
          // Builds on the latest state and not on the child of this render, so a name or photo set
          // in the meantime is kept.
          setChild((before) => ({ ...before, birthday }));
          setBirthdayOpen(false);
        }}
      />
    </View>
  );
}

/**
 * `lit` overrides just the colour of `bar` and so must follow it in the style list. There are two
 * bars for three steps: consent and child form both light the second.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  content: { ...Column, paddingTop: 18, paddingHorizontal: 24 },
  progress: { flexDirection: 'row', gap: 6, marginBottom: 28 },
  bar: { width: 28, height: 4, borderRadius: 2, backgroundColor: c.line },
  lit: { backgroundColor: c.accent },
  decline: { alignSelf: 'center', marginTop: 26 },
  declineLabel: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.accentText },
}));
