/*
 * Lays out the profile's groups of fields and leaves the drawing of each field to the function
 * passed as children. Without access to body data, the body columns are skipped and the fitness
 * group says why.
 */
import { Fragment, type ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { FactGroup } from '@/components/fact-group';
import type { BodyAccess } from '@/features/metrics/hooks/use-body-access';
import { isBodyColumn, PROFILE_GROUPS, type ProfileColumn } from '../lib/profile-form';

interface ProfileFieldsProps {
  bodyAccess: BodyAccess;
  /**
   * Placed right after the fitness group, outside its frame.
   */
  afterFitness?: ReactNode;
  /**
   * Called with a column and its translated label for each field that may be shown. A hidden body
   * column doesn't reach it, so callers need no check of their own.
   */
  children: (column: ProfileColumn, label: string) => ReactNode;
}

/** The layout that the profile's view and form share, with height and weight behind their gate. */
export function ProfileFields({ bodyAccess, afterFitness, children }: ProfileFieldsProps) {
  const { t } = useTranslation();
  // Everything but an explicit grant hides the columns, including any state in which access isn't
  // settled yet.
  const isHidden = bodyAccess !== 'granted';
  return PROFILE_GROUPS.map(([group, fields]) => (
    <Fragment key={group}>
      <FactGroup title={t(`clients.information.${group}`)}>
        {group === 'sectionFitness' && isHidden && (
          <p className="col-span-full text-foreground-muted">
            {t(
              bodyAccess === 'notAssigned'
                ? 'clients.notAssigned'
                : `health.consent.${bodyAccess}Body`,
            )}
          </p>
        )}
        {fields.map(
          ([column, label]) =>
            !(isHidden && isBodyColumn(column)) && (
              <Fragment key={column}>
                {children(column, t(`clients.information.${label}`))}
              </Fragment>
            ),
        )}
      </FactGroup>
      {group === 'sectionFitness' && afterFitness}
    </Fragment>
  ));
}
