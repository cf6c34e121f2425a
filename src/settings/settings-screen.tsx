/*
 * Shows the settings tab and owns the sheets that open over it. Hooks supply access, family,
 * profile and settings data; from these the page chooses between the child device's page and the
 * family's sections. Rows change nothing themselves but call back here, where `over` and `editing`
 * decide which sheet is visible. When a sheet has saved something, its callback reloads the
 * affected data. The page can also be opened with a request in its address, which
 * `useAskedActions` carries out once.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { refreshAccess, useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { notify } from '@/capsule';
import { Limits } from '@/constants/limits';
import { ChildEditSheet } from '@/family/child/child-edit-sheet';
import { useFamilyInfo } from '@/family/info/use-family-info';
import { signal, useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { useLoad } from '@/lib/use-load';
import { loadReminderPref, reminderIsOn, reminderTimeLabel } from '@/log/reminder/reading-reminder';
import { type Child, countChildren, listChildren } from '@/store/children';
import { sync } from '@/sync';
import { useAwaitingFirstSync } from '@/sync/first-sync';
import { BrandLogo } from '@/ui/brand';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { FitText } from '@/ui/fit-text';
import { FocusFadeIn } from '@/ui/focus-fade-in';
import { useHeaderRoom } from '@/ui/header-room';
import { IconCamera, IconPhoto } from '@/ui/icons';
import { useOptionSheet } from '@/ui/option-sheet';
import { PageLoading } from '@/ui/page-loading';
import { PromptModal } from '@/ui/prompt-modal';
import { tell } from '@/ui/questions';
import { PageSection } from '@/ui/rows/sheet-page';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useCapsuleInset } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { AppInfoSheet } from './about/app-info-sheet';
import { ContactSheet } from './about/contact-sheet';
import { setAppearancePref, useAppearancePref } from './appearance';
import { warmAbout } from './article/app-content';
import { ReminderSheet } from './preferences/reminder-sheet';
import { SignOutRow } from './sign-out-row';
import { ChildDevicePage } from './tab/child-device-page';
import { ChildrenStrip } from './tab/children-strip';
import { ContributionsCard } from './tab/contributions-card';
import { AboutGroup, AppGroup, ShelfGroup } from './tab/groups';
import { GuestCard } from './tab/guest-card';
import { MeCard } from './tab/me-card';
import { TodoCard } from './tab/todo-card';
import { useMyProfile } from './tab/use-my-profile';
import { useReminderFocus } from './tab/use-reminder-focus';
import { useSettingsData } from './tab/use-settings-data';

/**
 * Whether the page has been shown since the app's start. The first time, it waits until everything
 * has loaded, but at most `LONGEST_WAIT_MS`.
 */
const opened = signal(false);
const LONGEST_WAIT_MS = 1500;

/**
 * Null means that the reminder is off; the row then shows the text for "off" instead of a time.
 */
const loadReminderTime = async () => ((await reminderIsOn()) ? loadReminderPref() : null);

/**
 * The sheets share one value of this type, so opening one closes another and two can't be visible
 * together.
 */
type Over = 'info' | 'contact' | 'reminder' | 'name';
/**
 * `'new'` stands for a child still to be added, otherwise it is the stored child. `openDevices` is
 * set only when the address asks for a child's device.
 */
type Editing = { child: 'new' | Child; openDevices?: boolean };

export function SettingsScreen() {
  const strings = useStrings();
  const { settingsPage: t, reminder, brand } = strings;
  const lang = useUiLang();
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const below = useCapsuleInset();
  const headerRoom = useHeaderRoom();
  const { margin } = useColumn();
  const scroller = useRef<ScrollView>(null);
  const isGuest = useIsGuest();
  const { isChild, isManager, pending } = useMyAccess();
  const info = useFamilyInfo();
  const data = useSettingsData();
  const profile = useMyProfile(info);
  const awaitsSync = useAwaitingFirstSync();
  const options = useOptionSheet();
  const appearance = useAppearancePref();
  const [over, setOver] = useState<Over | null>(null);
  const [editing, setEditing] = useState<Editing | null>(null);
  const time = useLoad(loadReminderTime);
  // The reminder's time is read again when the user comes back to the page, and also when
  // `ReminderSheet` reports a change.
  useReloadOnReturn(time.reload);
  // These parts belong together: `onAnchor` sits on an empty view directly before `AppGroup` and
  // hears of its layout, while `light` sets the opacity of the highlight that is handed to
  // `AppGroup`.
  const { light, focus, onAnchor } = useReminderFocus(scroller);
  const highlight = useAnimatedStyle(() => ({ opacity: light.get() }));
  const close = () => setOver(null);

  const isOpened = useSignal(opened);
  // All three have to be finished before the page counts as loaded: the family info, the children
  // and `data.asked`.
  const isComplete = !info.loading && data.childrenLoaded && data.asked;
  // `opened` only ever goes from false to true here. It lives outside the component, so neither a
  // later reload nor a new mount brings the loading page back.
  useEffect(() => {
    if (isComplete) opened.set(true);
  }, [isComplete]);
  // Runs beside the effect above, and whichever comes first opens the page: data complete after
  // 400 ms opens it then, while data that hangs leaves it closed until 1500 ms. The cleanup stops
  // the timer when the page goes away.
  useEffect(() => {
    const timer = setTimeout(() => opened.set(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, []);

  // Undefined until the config has arrived, or when it has no such text in this language; nothing
  // is warmed then. A new publishing time or another language runs the effect again. A child's
  // device skips it.
  const published = data.config?.app_content?.[lang]?.about?.published_at;
  useEffect(() => {
    if (published && !isChild) warmAbout(lang);
  }, [published, lang, isChild]);

  useAskedActions({
    // Counts the children in the store instead of using `data.children`, which may not be loaded
    // yet when the address opens the page. The check is strict: with one child fewer than
    // `Limits.maxChildren` the sheet opens, with exactly that many the user is told that there is
    // no room.
    addChild: async () => {
      if ((await countChildren()) < Limits.maxChildren) setEditing({ child: 'new' });
      else void tell(t.childrenFull(Limits.maxChildren), t.childrenFullDetail);
    },
    // The address holds only an id, so the child is looked up first. An id that no stored child
    // has does nothing.
    childDevice: async (id) => {
      const child = (await listChildren()).find((one) => one.id === id);
      if (child) setEditing({ child, openDevices: true });
    },
    // Only the value `reminder` has an effect. Any other is still taken out of the address, but
    // ignored.
    focus: (what) => what === 'reminder' && focus(),
  });

  const endEditing = () => setEditing(null);
  // Whether there is a photo changes both the title and the options: the option to remove it
  // appears only when there is something to remove. An empty address counts as no photo.
  const chooseAvatar = () => {
    const hasPhoto = !!info.me?.avatar_url;
    options.show({
      title: hasPhoto ? t.avatarChange : t.avatarSet,
      options: [
        {
          label: t.avatarCamera,
          icon: <IconCamera />,
          onPress: () => void profile.pickFrom('camera'),
        },
        {
          label: t.avatarLibrary,
          icon: <IconPhoto />,
          onPress: () => void profile.pickFrom('library'),
        },
        ...(hasPhoto
          ? [{ label: t.avatarRemove, tone: 'danger' as const, onPress: profile.removeAvatar }]
          : []),
      ],
    });
  };
  // `as const` keeps the three keys as literal types rather than plain strings, and so
  // `setAppearancePref` receives one of exactly these values. The key equal to the current
  // preference is marked as selected.
  const chooseAppearance = () =>
    options.show({
      title: t.appearanceRow,
      back: true,
      options: (
        [
          ['system', t.appearanceSystem],
          ['light', t.appearanceLight],
          ['dark', t.appearanceDark],
        ] as const
      ).map(([key, label]) => ({
        key,
        label,
        selected: key === appearance,
        onPress: () => void setAppearancePref(key),
      })),
    });

  // An empty list isn't final while the first sync is still awaited, because children may yet
  // arrive with it. So a signed-in user with 0 children and `awaitsSync` sees the loading state,
  // while a guest with 0 children sees the finished strip as soon as the store has been read.
  const childrenLoading =
    !data.childrenLoaded || (data.children.length === 0 && awaitsSync && !isGuest);
  // A manager sees the section even without children. Other users see it while it loads and lose
  // it if the list turns out to be empty; pending users never get it.
  const showsChildren = !pending && (data.children.length > 0 || isManager || childrenLoading);
  // Built on every render but shown only when this isn't a child's device. Guests get a card of
  // their own in place of the profile, and neither they nor pending users see the contributions
  // and the shelf.
  const family = (
    <>
      {!isGuest && <TodoCard info={info} />}
      {isGuest ? (
        <GuestCard />
      ) : (
        <MeCard
          info={info}
          avatarBusy={profile.busy}
          onAvatar={chooseAvatar}
          onName={() => setOver('name')}
        />
      )}
      {showsChildren && (
        <View>
          <PageSection>{t.childSection}</PageSection>
          <FirstSyncWait unless={!childrenLoading}>
            <ChildrenStrip
              items={data.children}
              times={data.times}
              currentId={data.currentId}
              loading={childrenLoading}
              isManager={isManager}
              onEdit={(child) => setEditing({ child })}
            />
          </FirstSyncWait>
        </View>
      )}
      {!isGuest && !pending && (
        <>
          <View>
            <PageSection>{t.contribRow.toUpperCase()}</PageSection>
            <ContributionsCard summary={data.summary} badges={data.badges} />
          </View>
          <ShelfGroup />
        </>
      )}
      <View onLayout={onAnchor} />
      <AppGroup
        data={data}
        reminder={time.data ? reminderTimeLabel(time.data) : reminder.off}
        highlight={<Animated.View style={[s.highlight, highlight]} />}
        onAppearance={chooseAppearance}
        onReminder={() => setOver('reminder')}
      />
      <AboutGroup
        data={data}
        onContact={() => setOver('contact')}
        onAppInfo={() => setOver('info')}
      />
    </>
  );

  // Has to stay below all hooks: React needs the same hooks on each render, and this return ends
  // some renders early. A child's device doesn't wait at all.
  if (!isChild && !isOpened) return <PageLoading />;
  return (
    <View style={[s.page, { paddingTop: top + 8 }]}>
      <View style={s.head}>
        <View accessibilityRole="header" style={{ marginRight: headerRoom }}>
          <FitText size={26} least={0.5} style={s.title}>
            {t.title}
          </FitText>
        </View>
      </View>
      <FocusFadeIn style={s.column}>
        <ScrollView
          ref={scroller}
          // As wide as the window, so that a finger can move the children everywhere on Android, too.
          contentContainerStyle={[s.content, { paddingHorizontal: margin, paddingBottom: below }]}
          showsVerticalScrollIndicator={false}
        >
          {isChild ? (
            <ChildDevicePage info={info} data={data} onAppInfo={() => setOver('info')} />
          ) : (
            family
          )}
          {!isGuest && (
            <View style={s.signOut}>
              <SignOutRow />
            </View>
          )}
          <View style={s.brand}>
            <BrandLogo style={s.logo} />
            <Text numberOfLines={1} style={s.slogan}>
              {brand.slogan}
            </Text>
            <Text style={s.copyright}>{brand.copyright(new Date().getFullYear())}</Text>
          </View>
        </ScrollView>
      </FocusFadeIn>
      {options.element}
      <PromptModal
        visible={over === 'name'}
        title={t.displayNameRow}
        placeholder={t.displayNamePh}
        initialValue={info.me?.display_name ?? ''}
        maxLength={Limits.displayName}
        onCancel={close}
        onSubmit={(name) => {
          // The prompt closes before the renaming starts, so the user doesn't wait in it for the
          // result.
          close();
          void profile.rename(name);
        }}
      />
      <AppInfoSheet
        visible={over === 'info'}
        onClose={close}
        aiFiling={data.config?.ai_filing ?? null}
      />
      <ContactSheet
        visible={over === 'contact'}
        onClose={close}
        contact={data.config?.contact ?? null}
      />
      <ReminderSheet visible={over === 'reminder'} onClose={close} onChanged={time.reload} />
      <ChildEditSheet
        editing={editing?.child ?? null}
        canDelete={isManager}
        openDevices={editing?.openDevices}
        onClose={endEditing}
        onSaved={({ title, detail }) => {
          // Closes the sheet first, then brings everything that depends on the children up to
          // date: the list on this page, the access rights and the synced data. None of these is
          // awaited, so the notice appears at once.
          endEditing();
          data.reloadChildren();
          // A failed refresh is ignored on purpose of the flow: the saving is already done, and an
          // unhandled rejection would be the only result.
          refreshAccess().catch(() => undefined);
          void sync();
          notify(title, { tone: 'success', detail, route: '/(tabs)/settings' });
        }}
      />
    </View>
  );
}

/**
 * These names are also the names of the parameters in the address, so renaming one breaks the
 * links that use it.
 */
type Asked = 'addChild' | 'childDevice' | 'focus';

/**
 * Does what the page's address asks for, such as adding a child. It takes this out of the address,
 * so that it happens only once.
 */
function useAskedActions(actions: Record<Asked, (value: string) => unknown>): void {
  const params = useLocalSearchParams<Record<Asked, string>>();
  // Clears the parameter before the action runs, because an action may take a while and the
  // request shouldn't remain in the address meanwhile. The effect then sees undefined and does
  // nothing, and a later address with the same value counts as a new request.
  const act = useHandler((name: Asked, value: string) => {
    router.setParams({ [name]: undefined });
    void actions[name](value);
  });
  const { addChild, childDevice, focus } = params;
  // Adding a child needs exactly `1`, as the value carries no other information. The two effects
  // below accept any value that isn't empty and pass it on. Each parameter has its own effect, so
  // that a change to one doesn't repeat another.
  useEffect(() => {
    if (addChild === '1') act('addChild', addChild);
  }, [addChild, act]);
  useEffect(() => {
    if (childDevice) act('childDevice', childDevice);
  }, [childDevice, act]);
  useEffect(() => {
    if (focus) act('focus', focus);
  }, [focus, act]);
}

/**
 * `highlight` covers its parent but takes no touches, so what lies below it can still be pressed.
 * `content` has no side padding of its own; the screen adds the column's margin, because the
 * scroll view itself is as wide as the window.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, paddingBottom: 12 },
  title: { fontFamily: Font.bold, lineHeight: 36, color: c.ink },
  column: { flex: 1 },
  content: { gap: 4, paddingTop: 4 },
  highlight: { ...StyleSheet.absoluteFill, pointerEvents: 'none', backgroundColor: c.tint },
  signOut: { marginTop: 20 },
  brand: { alignItems: 'center', gap: 6, marginTop: 56 },
  logo: { width: 44, height: 44, borderRadius: 11 },
  slogan: { fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: c.ink3 },
  copyright: { fontFamily: Font.regular, fontSize: 11, lineHeight: 16, color: c.ink4 },
}));
