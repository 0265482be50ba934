/*
 * Shows a client's profile, either as read-only facts or as a form. The profile comes from the
 * entity query, and one piece of state, the profile as it was when editing began, both selects the
 * form and stands in for the data if the query becomes empty. Closing the form clears that state
 * and brings the facts back. Load errors appear above whatever profile is still at hand instead of
 * replacing it.
 */
import type { Profile } from '@shared/people/person';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Fact } from '@/components/fact-group';
import { Badge, Button, Spinner, UIcon } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { type BodyAccess, useBodyAccess } from '@/features/metrics/hooks/use-body-access';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useClientSetupIntent, useOncePerRequest } from '@/hooks/use-client-setup-intent';
import { useEntityDetail } from '@/hooks/use-entity';
import { useTablePermission } from '@/hooks/use-table-permission';
import { useUnitSystem } from '@/hooks/use-unit-system';
import { formatCalendarDate, formatMetricValue } from '@/lib/format';
import { friendlyError } from '@/lib/friendly-error';
import { ClientHrThresholds } from '../components/client-hr-thresholds';
import { ProfileFields } from '../components/profile-fields';
import { ProfileForm } from '../components/profile-form';
import { choiceLabel, hasChoices, type ProfileColumn } from '../lib/profile-form';

/**
 * The edit permission acts in two places: on the button passed to the view and on a setup request
 * that asks for editing.
 */
export function ClientInformationPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const { data, error, isFetching, isPending, refetch } = useEntityDetail('profiles', clientId);
  const bodyAccess = useBodyAccess(clientId);
  const { canEdit } = useTablePermission('profiles');
  /** Set while the form is open: a withdrawn consent empties the query of a hidden tab. */
  const [edited, setEdited] = useState<Profile>();
  // Loaded data wins over the copy taken when editing began, so an open form receives refreshed
  // values. The copy counts just when data is null or undefined, and without it the form would
  // unmount and lose what was typed.
  const profile = data ?? edited;
  const request = useClientSetupIntent(
    'information',
    clientId,
    useWorkspaceContract(clientId).contract?.id,
  );
  // The request is withheld until the profile has loaded, because before that there would be
  // nothing to put into the form.
  useOncePerRequest(data ? request : undefined, ({ action }) => {
    // A null result becomes undefined here, since undefined is what marks the form as closed.
    if (action === 'edit' && canEdit) setEdited(data ?? undefined);
  });

  // The spinner needs both conditions: with a copy under edit, a pending query must not replace
  // the form.
  if (!profile && isPending) return <Spinner size="sm" className="mx-auto block" />;
  // A query that succeeds without a profile has no error object, so the alert falls back to the
  // 'notFound' text. If a refetch fails while older data is present, the alert and the profile
  // show together.
  return (
    <div className="flex max-w-160 flex-col gap-4">
      {(error || !profile) && (
        <div className="flex items-center gap-2">
          <p role="alert" className="text-danger-ink">
            {t('clients.information.loadFailed', {
              error: error ? friendlyError(error) : t('clients.information.notFound'),
            })}
          </p>
          <Button variant="ghost" size="sm" disabled={isFetching} onClick={() => void refetch()}>
            {t('common.retry')}
          </Button>
        </div>
      )}
      {profile &&
        (edited ? (
          <ProfileForm
            profile={profile}
            bodyAccess={bodyAccess}
            onClose={() => setEdited(undefined)}
          />
        ) : (
          <ProfileView
            profile={profile}
            bodyAccess={bodyAccess}
            onEdit={canEdit ? () => setEdited(profile) : undefined}
          />
        ))}
    </div>
  );
}

interface ProfileViewProps {
  profile: Profile;
  bodyAccess: BodyAccess;
  /**
   * Undefined means the user may not edit; the view then explains who can in place of the button.
   */
  onEdit: (() => void) | undefined;
}

function ProfileView({ profile, bodyAccess, onEdit }: ProfileViewProps) {
  const { t } = useTranslation();
  const units = useUnitSystem();
  // Comparing with one column name at a time also narrows the type of profile[column] to what each
  // formatter takes. Height and weight are passed with the metric unit they are stored in, plus
  // the user's unit system. A column with fixed choices shows its translated label, the remaining
  // ones their raw value.
  const textOf = (column: ProfileColumn) => {
    if (column === 'date_of_birth') return formatCalendarDate(profile[column], '');
    if (column === 'height_cm') return formatMetricValue(profile[column], 'cm', 1, '', units);
    if (column === 'weight_kg') return formatMetricValue(profile[column], 'kg', 1, '', units);
    return hasChoices(column) ? choiceLabel(t, column, profile[column]) : profile[column];
  };
  return (
    <>
      <div className="flex h-7 items-center justify-between">
        <Badge>{t('clients.information.profileBadge')}</Badge>
        {!onEdit && (
          <span className="text-2xs text-foreground-muted">{t('common.managementEdits')}</span>
        )}
        {onEdit && (
          <Button variant="ghost" size="sm" onClick={onEdit}>
            <UIcon name="edit" size={14} />
            {t('common.edit')}
          </Button>
        )}
      </div>
      <div className="flex flex-col gap-6">
        <ProfileFields
          bodyAccess={bodyAccess}
          // Without the client's consents here, nothing tells whether these are still shared.
          afterFitness={bodyAccess !== 'notAssigned' && <ClientHrThresholds profile={profile} />}
        >
          {(column, label) => <Fact label={label}>{textOf(column)}</Fact>}
        </ProfileFields>
      </div>
    </>
  );
}
