/*
 * Supplies the titled groups of rows that make up the settings tab, for the family's devices and
 * for a child's own. Each group decides which of its rows to show, from access rights, guest
 * status or the loaded configuration. Rows with a page of their own navigate directly, while the
 * appearance, reminder, contact and app info rows call handlers from the parent. The legal rows
 * come from one shared hook, so both kinds of device open them and report failures in the same
 * way.
 */
import { type Href, router } from 'expo-router';
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { keepsLog, useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { appVersion } from '@/platform/device';
import { HAS_NOTIFICATIONS } from '@/platform/notifications';
import { BrandLogo } from '@/ui/brand';
import { IconChevronRight } from '@/ui/icons';
import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { PageSection } from '@/ui/rows/sheet-page';
import { syncStatusLabel } from '@/ui/rows/sync-status';
import { themedStyles, useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useLegalPages } from '@/ui/use-legal-pages';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { contactSummary, hasContact } from '../about/contact';
import { type AppearancePref, useAppearancePref } from '../appearance';
import { type SettingsData } from './use-settings-data';

/**
 * Returns a handler instead of navigating at once, so `onPress={open('/export')}` does nothing
 * during the render. The cast switches off the type check for routes, so a mistyped path shows up
 * only at run time.
 */
const open = (route: string) => () => router.push(route as Href);

export const Group = ({ title, children }: { title: string; children: ReactNode }) => (
  <View>
    <PageSection>{title}</PageSection>
    <RowGroup>{children}</RowGroup>
  </View>
);

export function ShelfGroup() {
  const { settingsPage: t, importPage, exportPage } = useStrings();
  const { perms } = useMyAccess();
  // The import row needs the inventory permission; the rows for locations and export have no check
  // here.
  return (
    <Group title={t.shelfSection}>
      <SettingRow title={t.locationsManageRow} sub={t.locationsSub} onPress={open('/locations')} />
      {perms.inventory && (
        <SettingRow
          title={importPage.settingsRow}
          sub={importPage.settingsRowSub}
          onPress={open('/import')}
        />
      )}
      <SettingRow
        title={exportPage.settingsRow}
        sub={exportPage.settingsRowSub}
        onPress={open('/export')}
      />
    </Group>
  );
}

export function LanguageRow({ data }: { data: SettingsData }) {
  const { settingsPage: t } = useStrings();
  const lang = useUiLang();
  // This is the setting for content, separate from the language of the interface in `lang`, and
  // the row shows both. An English interface with content fixed to Chinese reads `langEn ·
  // langAlwaysZh`. Until `data.langs` is there, the content setting counts as `auto`.
  const content = {
    auto: t.langAuto,
    zh: t.langAlwaysZh,
    en: t.langAlwaysEn,
  }[data.langs?.contentLang ?? 'auto'];
  return (
    <SettingRow
      title={t.langRow}
      sub={t.langRowSub}
      value={`${lang === 'en' ? t.langEn : t.langZh} · ${content}`}
      onPress={open('/language')}
    />
  );
}

interface AppGroupProps {
  data: SettingsData;
  /**
   * Arrives as finished text and is shown as it is.
   */
  reminder: string;
  /** Lights up the reminder's row for a moment when a link leads to it. */
  highlight: ReactNode;
  onAppearance: () => void;
  onReminder: () => void;
}

export function AppGroup({ data, reminder, highlight, onAppearance, onReminder }: AppGroupProps) {
  const strings = useStrings();
  const { settingsPage: t, reminder: reminderTexts } = strings;
  const s = useStyles();
  const c = useColors();
  const isGuest = useIsGuest();
  const access = useMyAccess();
  // A user who waits to be let into the family can't sync yet. That must not look like a failure.
  const sync = access.pending ? null : data.syncState;
  // The `Record` type makes the compiler demand a text for each preference, so a newly added one
  // can't be forgotten here.
  const appearance: Record<AppearancePref, string> = {
    system: t.appearanceSystem,
    light: t.appearanceLight,
    dark: t.appearanceDark,
  };
  // With `sync` null, as for a pending user, all three tests pass and no dot is drawn. Two waiting
  // changes without an error give a dot in the accent colour; an error gives it the danger colour.
  const isClean = !sync?.running && !sync?.error && !sync?.pendingCount;
  const danger = sync?.error ? c.danger : undefined;
  // `useAppearancePref` is called inside the markup, which works because that row is rendered
  // unconditionally. Inside one of the conditional rows it would break the fixed order of hooks.
  return (
    <Group title={t.general}>
      <LanguageRow data={data} />
      <SettingRow
        title={t.appearanceRow}
        value={appearance[useAppearancePref()]}
        onPress={onAppearance}
      />
      {keepsLog(access) && HAS_NOTIFICATIONS && (
        <View>
          {highlight}
          <SettingRow title={reminderTexts.row} value={reminder} onPress={onReminder} />
        </View>
      )}
      {!isGuest && (
        <SettingRow
          title={t.dataSyncRow}
          value={syncStatusLabel(sync, strings)}
          valueColor={danger}
          right={
            <>
              {!isClean && <View style={[s.dot, !!danger && { backgroundColor: danger }]} />}
              <IconChevronRight size={16} color={c.chevron} strokeWidth={2.2} />
            </>
          }
          onPress={open('/data-sync')}
        />
      )}
    </Group>
  );
}

/** The rows for the terms and the privacy policy. Every device shows them, also a child's own. */
function useLegalRows() {
  const { settingsPage: t } = useStrings();
  const toast = useToast();
  const openLegal = useLegalPages();
  // `openLegal` can resolve to a falsy value or reject. The `catch` turns a rejection into false,
  // so both end in the same toast, and no rejection goes unhandled although the press handlers
  // discard the promise.
  const show = async (page: 'terms' | 'privacy') => {
    if (!(await openLegal(page).catch(() => false))) toast.show(t.legalOpenFail, 'error');
  };
  // Keyed elements in an array, not a component, so a group can place them directly among its
  // other rows.
  return [
    <SettingRow key="terms" title={t.termsRow} onPress={() => void show('terms')} />,
    <SettingRow key="privacy" title={t.privacyRow} onPress={() => void show('privacy')} />,
  ];
}

interface AboutGroupProps {
  data: SettingsData;
  onContact: () => void;
  onAppInfo: () => void;
}

export function AboutGroup({ data, onContact, onAppInfo }: AboutGroupProps) {
  const strings = useStrings();
  const { settingsPage: t } = strings;
  const s = useStyles();
  const c = useColors();
  const lang = useUiLang();
  const isGuest = useIsGuest();
  const legal = useLegalRows();
  const { config, replies } = data;
  // Undefined when the configuration is missing or has nothing for this language. The rows for the
  // about page and the FAQ are then left out.
  const content = config?.app_content?.[lang];
  const contact = config?.contact ?? null;
  // A count of 0 becomes an empty string, which the filter removes. Two open reports and no fresh
  // replies thus give one text without a stray separator, and with neither, the value is empty and
  // the dot is hidden.
  const news = [
    replies.open ? t.reportsOpen(replies.open) : '',
    replies.fresh ? t.reportsReplies(replies.fresh) : '',
  ].filter(Boolean);
  return (
    <Group title={t.helpSection}>
      {content?.about && (
        <SettingRow
          left={<BrandLogo style={s.logo} />}
          title={t.aboutQuarloRow}
          sub={content.about.subtitle}
          onPress={open('/about-quarlo')}
        />
      )}
      {!!content?.faq && <SettingRow title={t.faqRow} onPress={open('/faq')} />}
      {!isGuest && (
        <SettingRow
          title={t.reportsRow}
          value={news.join(' · ')}
          right={
            <>
              {news.length > 0 && <View style={s.dot} />}
              <IconChevronRight size={16} color={c.chevron} strokeWidth={2.2} />
            </>
          }
          onPress={open('/reports')}
        />
      )}
      {legal}
      {hasContact(contact) && (
        <SettingRow
          title={t.contactRow}
          value={contactSummary(contact, strings)}
          onPress={onContact}
        />
      )}
      <SettingRow title={t.appInfoRow} value={appVersion} onPress={onAppInfo} />
    </Group>
  );
}

/** The last rows of the tab on a child's own device. */
export function ChildAboutGroup({ onAppInfo }: { onAppInfo: () => void }) {
  const { settingsPage: t } = useStrings();
  const legal = useLegalRows();
  // Has none of the report, FAQ and contact rows of `AboutGroup`, and so needs no `data`.
  return (
    <Group title={t.aboutSection}>
      {legal}
      <SettingRow title={t.appInfoRow} value={appVersion} onPress={onAppInfo} />
    </Group>
  );
}

/**
 * A radius of 4 is more than half of 7, so `dot` is a full circle. The accent colour is the
 * default, which the sync row overrides after an error.
 */
const useStyles = themedStyles((c) => ({
  dot: { width: 7, height: 7, borderRadius: 4, backgroundColor: c.accent },
  logo: { width: 36, height: 36, borderRadius: 9 },
}));
