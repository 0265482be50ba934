/*
 * Lists surveys as table rows that open the builder on a click and carry buttons for responses,
 * duplicating, publishing and deleting. The table keeps only the survey picked for deletion and
 * draws one dialog for it; each row runs its own writes and reports a delete click upwards.
 * Archived surveys can still be opened, duplicated and looked at for their responses, but can't be
 * dragged, published or deleted here.
 */
import { type MouseEvent, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { LibraryDescription } from '@/components/library/library-description';
import type { TemplateFolders } from '@/components/library/use-template-folders';
import { GlyphButton } from '@/components/ui/glyph-button';
import { RemoveButton } from '@/components/ui/remove-button';
import { useAction } from '@/hooks/use-action';
import { showSuccessToast } from '@/lib/feedback';
import { useDuplicateSurvey, usePublishSurvey } from '../../hooks/use-survey-writes';
import type { SurveyDetail } from '../../lib/survey-records';
import { openSurveyBuilder, openSurveyResponses } from '../../lib/survey-tabs';
import { DeleteSurveyDialog } from '../delete-survey-dialog';
import { SurveyStatusBadge, SurveyTypeBadge } from '../survey-badges';

export function SurveyTable({
  surveys,
  folders,
}: {
  surveys: readonly SurveyDetail[];
  folders: TemplateFolders;
}) {
  const { t } = useTranslation();
  // Undefined means that no dialog is open. The whole survey is kept, not its id, so the dialog
  // doesn't have to look it up in the list again.
  const [doomed, setDoomed] = useState<SurveyDetail>();
  return (
    <>
      <table className="w-full min-w-140 table-fixed border-separate border-spacing-0 text-left [&_:is(td,th)]:border-hairline [&_:is(td,th)]:border-b [&_:is(td,th)]:pr-4 [&_:is(td,th)]:last:pr-0">
        <thead className="text-2xs text-foreground-muted uppercase tracking-wide [&_th]:font-medium">
          <tr className="h-9">
            <th>{t('surveys.fields.name')}</th>
            <th className="w-32">{t('surveys.fields.type')}</th>
            <th className="w-32">{t('common.status')}</th>
            <th className="w-24 text-right @max-3xl:hidden">{t('surveys.list.questions')}</th>
            <th className="w-20 text-right @max-3xl:hidden">{t('surveys.list.pages')}</th>
            <th className="w-36 text-right">{t('surveys.list.actions')}</th>
          </tr>
        </thead>
        <tbody>
          {surveys.map((survey) => (
            <TableRow
              key={survey.id}
              survey={survey}
              folders={folders}
              onDelete={() => setDoomed(survey)}
            />
          ))}
        </tbody>
      </table>
      {doomed && <DeleteSurveyDialog survey={doomed} onClose={() => setDoomed(undefined)} />}
    </>
  );
}

/**
 * Duplicating and publishing go through the same action of this row, and each row has its own.
 */
function TableRow({
  survey,
  folders,
  onDelete,
}: {
  survey: SurveyDetail;
  folders: TemplateFolders;
  onDelete: () => void;
}) {
  const { t } = useTranslation();
  const duplicate = useDuplicateSurvey();
  const publish = usePublishSurvey();
  const { run } = useAction();
  const { id, name, isActive } = survey;
  // One flag for all the limits of an archived survey: it drops the drag props and the folder
  // actions, and disables publishing and deleting.
  const isArchived = survey.status === 'archived';

  // Here isActive is the value from the render in which the button was clicked, so after the await
  // it still tells the state before the change. True therefore means that the survey was just
  // unpublished, and only then does this row show a toast. Publishing sends true and adds no
  // message here.
  async function togglePublished(): Promise<void> {
    await publish(id, !isActive);
    if (isActive) showSuccessToast(t('surveys.list.unpublished', { name }));
  }

  // A click on a button's icon has the icon as its target, so closest looks upwards for the button
  // around it. Without this check, "delete" would also open the builder, and the name's own button
  // would open it twice. The instanceof test is needed because an event target need not be an
  // element, and closest exists only on elements.
  function openUnlessButton({ target }: MouseEvent): void {
    if (target instanceof Element && !target.closest('button')) openSurveyBuilder(survey);
  }

  // For an archived survey the spread value is false, which adds no props, so the row can't be
  // picked up. The click on the row is a convenience for the mouse; the name is a real button so
  // that the keyboard can open the survey too.
  return (
    <tr
      {...(!isArchived && folders.itemDragProps(id, name))}
      onClick={openUnlessButton}
      className="h-9 cursor-pointer hover:bg-surface-2 hover:shadow-row"
    >
      <td>
        <LibraryDescription description={survey.description} className="flex items-center gap-1">
          <button
            type="button"
            data-template-drag-handle=""
            title={name}
            onClick={() => openSurveyBuilder(survey)}
            className="truncate rounded-inner font-medium"
          >
            {name}
          </button>
          {!isArchived && folders.templateActions(id, name)}
        </LibraryDescription>
      </td>
      <td>{survey.surveyType && <SurveyTypeBadge type={survey.surveyType} />}</td>
      <td>
        <SurveyStatusBadge status={survey.status} />
      </td>
      <td className="figures text-right text-foreground-muted @max-3xl:hidden">
        {survey.questionCount}
      </td>
      <td className="figures text-right text-foreground-muted @max-3xl:hidden">
        {survey.pageCount}
      </td>
      <td>
        <div
          className="flex justify-end gap-1 [&>:last-child]:text-danger-ink"
          data-library-no-drag=""
        >
          <GlyphButton
            icon="chart-pie"
            label={t('surveys.list.viewResponses')}
            onClick={() => openSurveyResponses(survey)}
          />
          <GlyphButton
            icon="copy"
            label={t('surveys.list.duplicate')}
            onClick={() => run(() => duplicate(survey))}
          />
          <GlyphButton
            icon={isActive ? 'eye-off' : 'eye'}
            label={t(isActive ? 'surveys.list.unpublish' : 'surveys.list.publish')}
            disabled={isArchived}
            onClick={() => run(togglePublished)}
          />
          <RemoveButton
            icon="trash"
            label={t('common.delete')}
            disabled={isArchived}
            onClick={onDelete}
          />
        </div>
      </td>
    </tr>
  );
}
