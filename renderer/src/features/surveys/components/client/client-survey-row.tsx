/*
 * Shows one survey of a client as a list row, with its state, type, number of questions and
 * whether it recurs, followed by its actions. Switching it on or off is written from here, while
 * responses and the builder open through the tab helpers. Deleting is handed to the parent.
 */
import { useTranslation } from 'react-i18next';
import { Badge } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { useAction } from '@/hooks/use-action';
import { enumLabel } from '@/lib/enum-label';
import { useUpdateSurvey } from '../../hooks/use-survey-writes';
import type { SurveyListItem } from '../../lib/survey-records';
import { openSurveyBuilder, openSurveyResponses } from '../../lib/survey-tabs';

export function ClientSurveyRow({
  survey,
  clientId,
  onDelete,
}: {
  survey: SurveyListItem;
  clientId: string;
  /**
   * Called by the remove button without an argument, so the parent has to bind it to this survey.
   */
  onDelete: () => void;
}) {
  const { t } = useTranslation();
  const update = useUpdateSurvey();
  // Runs the update as an action, with no error handler of its own, unlike a caller that words its
  // failures itself.
  const { run } = useAction();
  // The row keeps no state of its own for isActive. The toggle sends the opposite of what is
  // shown, so an active survey sends is_active: false, and badge, icon and label change when the
  // survey prop does.
  const { id, name, description, surveyType, isActive } = survey;
  return (
    <li className="flex items-center gap-1 py-2">
      <div className="min-w-0 flex-1">
        <div className="flex items-center gap-2">
          <span className="truncate font-medium" title={name}>
            {name}
          </span>
          <Badge variant={isActive ? 'success' : 'default'}>
            {t(isActive ? 'common.active' : 'surveys.row.isOff')}
          </Badge>
          {surveyType && <Badge variant="muted">{enumLabel(t, 'surveyType', surveyType)}</Badge>}
        </div>
        {description && (
          <p className="truncate text-2xs text-foreground-muted" title={description}>
            {description}
          </p>
        )}
        <p className="text-2xs text-foreground-muted">
          {t('surveys.questionCount', { count: survey.questionCount })} ·{' '}
          {t(survey.hasRrule ? 'surveys.recurring' : 'rrule.noRecurrence')}
        </p>
      </div>
      <GlyphButton
        icon={isActive ? 'stop' : 'play'}
        label={t(isActive ? 'surveys.row.deactivate' : 'surveys.row.activate')}
        aria-pressed={isActive}
        onClick={() => run(() => update(id, { is_active: !isActive }))}
      />
      <GlyphButton
        icon="chart-pie"
        label={t('surveys.row.viewResponses')}
        onClick={() => openSurveyResponses(survey, clientId)}
      />
      <GlyphButton
        icon="edit"
        label={t('surveys.row.editSurvey')}
        onClick={() => openSurveyBuilder(survey, clientId)}
      />
      <RemoveButton icon="trash" label={t('surveys.row.deleteSurvey')} onClick={onDelete} />
    </li>
  );
}
