/*
 * Shows the entry page of the settings, a searchable list of destinations in groups. The search
 * hook supplies both the props of the search field and the groups to draw, so typing changes the
 * list without any state here. Each row opens its destination by id and works out for itself
 * whether it is disabled or marked as read-only. Users who can open the company area get an extra
 * link to it below the list.
 */
import { isOneOf } from '@shared/core/guards';
import { useTranslation } from 'react-i18next';
import { PageFrame } from '@/components/layout/page-frame';
import { SettingsGroup } from '@/components/settings-group';
import { Badge, Button, SearchInput, UIcon } from '@/components/ui';
import { useAuthStore } from '@/stores/auth-store';
import { useSettingsSearch } from '../hooks/use-settings-search';
import {
  canOpenCompanyArea,
  isSettingsDestinationDisabled,
  openCompanyArea,
  openSettingsDestination,
  type SettingsDestination,
} from '../lib/settings-destinations';

export function SettingsFeatureHome() {
  const { t } = useTranslation();
  const { search, groups } = useSettingsSearch();
  // The check itself serves as the selector, so the link appears or goes when the signed-in user's
  // rights in the store change.
  const hasCompanyArea = useAuthStore(canOpenCompanyArea);
  // The company link stands outside the groups, so it stays visible when a search finds nothing.
  return (
    <PageFrame
      title={t('settings.navigation.title')}
      subtitle={t('settings.navigation.subtitle')}
      className="@container block max-w-260 pt-0"
    >
      <SearchInput {...search} className="mt-4 max-w-80" />
      {groups.length === 0 && (
        <p role="status" className="pt-6 text-foreground-muted">
          {t('settings.navigation.noResults')}
        </p>
      )}
      <div className="grid @3xl:grid-cols-2 grid-cols-1 gap-x-8">
        {groups.map(({ id, heading, destinations }) => (
          <SettingsGroup key={id} title={heading}>
            <ul className="-mx-2">
              {destinations.map((destination) => (
                <DestinationRow key={destination.id} destination={destination} />
              ))}
            </ul>
          </SettingsGroup>
        ))}
      </div>
      {hasCompanyArea && (
        <Button variant="ghost" size="sm" className="mt-6 -ml-2" onClick={openCompanyArea}>
          <UIcon name="building" size={14} />
          {t('settings.navigation.companyLink')}
        </Button>
      )}
    </PageFrame>
  );
}

function DestinationRow({ destination }: { destination: SettingsDestination }) {
  const { t } = useTranslation();
  // A destination that names no read-only roles gets an empty list, so its row shows no badge for
  // any role.
  const { id, icon, titleKey, descriptionKey, readOnlyRoles = [] } = destination;
  // This adds a badge and nothing more: the row can still be opened, as only disabled blocks the
  // click. What a read-only role may do there is up to the destination.
  const isReadOnly = useAuthStore(({ role }) => isOneOf(readOnlyRoles, role));
  // The tooltip of a disabled row is a text about AI, so a destination disabled for another reason
  // would need its own wording there.
  const disabled = isSettingsDestinationDisabled(destination);
  return (
    <li>
      <button
        type="button"
        disabled={disabled}
        title={disabled ? t('ai.disabledTitle') : undefined}
        onClick={() => openSettingsDestination(id)}
        className="flex h-13 w-full items-center gap-3 rounded-control px-2 text-left enabled:hover:bg-surface-2 disabled:opacity-50"
      >
        <UIcon name={icon} className="text-foreground-muted" />
        <span className="min-w-0 flex-1">
          <span className="flex items-center gap-2 font-medium">
            {t(titleKey)}
            {isReadOnly && <Badge>{t('settings.navigation.readOnly')}</Badge>}
          </span>
          <span className="block truncate text-2xs text-foreground-muted">{t(descriptionKey)}</span>
        </span>
        <UIcon name="chevron-right" size={14} className="text-foreground-subtle" />
      </button>
    </li>
  );
}
