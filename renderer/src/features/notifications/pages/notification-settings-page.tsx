/*
 * Lays out the notification settings and decides by role which parts a user gets. Two hooks supply
 * the data: one for the general preferences that each user has, and one for the staff's catalogue.
 * Staff see the catalogue's switches with the time of the weekly summary among them, others get a
 * short list of categories, and management also gets the company's defaults. Switches and fields
 * hand their change to the hooks as a small patch of server fields, while most of the values shown
 * come from the settings store.
 */
import { isManagementRole } from '@shared/sdk/staff-roles';
import { useTranslation } from 'react-i18next';
import { SettingsGroup } from '@/components/settings-group';
import { Select } from '@/components/ui/select';
import { SettingsPage } from '@/features/settings/components/settings-page';
import { canOpenCompanyArea } from '@/features/settings/lib/settings-destinations';
import { useAuthStore } from '@/stores/auth-store';
import { useSettingsStore } from '@/stores/settings-store';
import { CompanyDefaults } from '../components/company-defaults';
import { NotificationReviewBanner } from '../components/notification-review-banner';
import { StaffNotificationSections } from '../components/staff-notification-sections';
import { SwitchRow } from '../components/switch-row';
import { TimeField } from '../components/time-field';
import { useNotificationPreferences } from '../hooks/use-notification-preferences';
import { useStaffNotificationPrefs } from '../hooks/use-staff-notification-prefs';
import {
  CATEGORY_TO_SERVER_FIELD,
  normalizeWeeklySummaryDay,
  WEEKLY_SUMMARY_DAY_KEYS,
} from '../lib/server-prefs';

/**
 * What the hook returns is spread into the sections below, so its fields are their props.
 */
type Preferences = ReturnType<typeof useNotificationPreferences>;

export function NotificationSettingsPage() {
  const { t } = useTranslation();
  // Decides between the staff's catalogue and the plain categories. The company's defaults hang on
  // the separate check for management below.
  const isStaff = useAuthStore(canOpenCompanyArea);
  const isManagement = useAuthStore(({ role }) => isManagementRole(role));
  const preferences = useNotificationPreferences();
  // Hooks can't be called conditionally, so this one runs for all users and is told whether the
  // user is staff.
  const staffPrefs = useStaffNotificationPrefs(isStaff);
  return (
    <SettingsPage
      section="notifications"
      title={t('settings.sidebar.notifications')}
      subtitle={t('settings.navigation.descriptions.notifications')}
    >
      {staffPrefs.data?.needs_review && (
        <NotificationReviewBanner className="mt-4 rounded-control bg-warning-surface px-3" />
      )}
      <SettingsGroup title={t('settings.notifications.general')}>
        <GeneralSwitches {...preferences} />
      </SettingsGroup>
      <SettingsGroup title={t('settings.notifications.types')}>
        <p className="text-foreground-muted">
          {t('settings.notifications.typesHelp')} {t('settings.notifications.offMeansOff')}
        </p>
        {isStaff ? (
          <StaffNotificationSections
            prefs={staffPrefs}
            details={{ weekly_summary: <WeeklySummaryTime {...preferences} /> }}
          />
        ) : (
          <CategorySwitches {...preferences} />
        )}
      </SettingsGroup>
      {isManagement && (
        <SettingsGroup title={t('settings.notifications.companyDefaults')}>
          <p className="pb-2 text-foreground-muted">
            {t('settings.notifications.companyDefaultsHelp')}
          </p>
          <CompanyDefaults />
        </SettingsGroup>
      )}
    </SettingsPage>
  );
}

/**
 * Shows the values from the settings store and sends changes as server fields, so the switches
 * wait until the preferences have loaded. The sound is the exception: it has no server field, is
 * written straight to the local settings and can be used while the rest loads. The two times are
 * rendered only while quiet hours are on.
 */
function GeneralSwitches({ loading, saveServerPref: save }: Preferences) {
  const { t } = useTranslation();
  const settings = useSettingsStore();
  return (
    <>
      <SwitchRow
        label={t('settings.notifications.enabled')}
        description={t('settings.notifications.enabledHelp')}
        checked={settings.notificationsEnabled}
        disabled={loading}
        onChange={(enabled) => save({ enabled })}
      />
      <SwitchRow
        label={t('settings.notifications.sound')}
        description={t('settings.notifications.soundHelp')}
        checked={settings.notificationSound}
        onChange={(notificationSound) => settings.updateSettings({ notificationSound })}
      />
      <SwitchRow
        label={t('settings.notifications.quietHours')}
        description={t('settings.notifications.quietHoursHelp')}
        checked={settings.quietHoursEnabled}
        disabled={loading}
        onChange={(on) => save({ quiet_hours_enabled: on })}
      />
      {settings.quietHoursEnabled && (
        <div className="flex gap-4 pt-1">
          <TimeField
            label={t('settings.notifications.quietFrom')}
            value={settings.quietHoursFrom}
            disabled={loading}
            onSave={(time) => save({ quiet_hours_start: time })}
          />
          <TimeField
            label={t('settings.notifications.quietTo')}
            value={settings.quietHoursTo}
            disabled={loading}
            onSave={(time) => save({ quiet_hours_end: time })}
          />
        </div>
      )}
    </>
  );
}

/** For roles to which the server refuses the staff's catalogue. */
function CategorySwitches({ loading, saveServerPref: save }: Preferences) {
  const { t } = useTranslation();
  const categories = useSettingsStore((settings) => settings.notificationCategories);
  // The table gives both the order of the rows and the field to send: switching `tasks` off saves
  // `task_assigned` as false and touches no other field.
  return CATEGORY_TO_SERVER_FIELD.map(([category, field]) => (
    <SwitchRow
      key={category}
      label={t(`notifications.type.${field}`)}
      checked={categories[category]}
      disabled={loading}
      onChange={(on) => save({ [field]: on })}
    />
  ));
}

/**
 * Reads the server's row directly, because the day and time of the summary have no copy in the
 * local settings; until the row is there, both fields are disabled. The select works with text and
 * the server with numbers, where 0 is Sunday: choosing Wednesday gives "3" and saves 3. A missing
 * day or one outside 0 to 6 is shown as Sunday.
 */
function WeeklySummaryTime({ serverPrefs, saveServerPref: save }: Preferences) {
  const { t } = useTranslation();
  return (
    <div className="flex gap-4 pt-1">
      <Select
        label={t('settings.notifications.weeklySummaryDay')}
        disabled={!serverPrefs}
        value={String(normalizeWeeklySummaryDay(serverPrefs?.weekly_summary_day))}
        options={WEEKLY_SUMMARY_DAY_KEYS.map((key, day) => ({ value: String(day), label: t(key) }))}
        onChange={({ target }) => save({ weekly_summary_day: Number(target.value) })}
        className="w-40"
      />
      <TimeField
        label={t('settings.notifications.weeklySummaryTime')}
        value={serverPrefs?.weekly_summary_time}
        disabled={!serverPrefs}
        onSave={(time) => save({ weekly_summary_time: time })}
      />
    </div>
  );
}
