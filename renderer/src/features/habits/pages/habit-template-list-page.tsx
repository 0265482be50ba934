/*
 * Lists habit templates and lets the user create, open or delete them. The list's own button and
 * outside create requests share one function, which gets a free name, writes a blank template
 * under it and opens the editor on the returned row. Badges show kind, schedule and, for a
 * measurable item with a metric, its display name.
 */
import { useTranslation } from 'react-i18next';
import { openTemplateEditor } from '@/components/library/plain-library';
import { PlainLibraryList } from '@/components/library/plain-library-list';
import { Badge } from '@/components/ui';
import { useCreateRequest } from '@/hooks/use-create-request';
import { useMetricDisplayNames } from '@/hooks/use-metric-display-names';
import { showErrorToast } from '@/lib/feedback';
import { notePlanEditorSource } from '@/lib/usage/plan-editor-usage';
import { HabitKindBadge } from '../components/habit-kind-badge';
import { useCreateHabitTemplate, useDeleteHabitTemplate } from '../hooks/use-habit-writes';
import { habitScheduleLabel } from '../lib/habit-labels';
import { HABIT_LIBRARY } from '../lib/habit-library';
import { makeBlankTemplate } from '../lib/habit-records';
import { withNewTemplateName } from '../lib/template-names';

export function HabitTemplateListPage() {
  const { t } = useTranslation();
  const { nameFor } = useMetricDisplayNames();
  const { createTemplate } = useCreateHabitTemplate();
  const { deleteTemplate } = useDeleteHabitTemplate();

  // The name stays reserved until createTemplate settles. A second click within the same second
  // therefore finds 101530 taken and tries 101531. A failed name check or creation ends in the
  // toast, and no editor opens.
  const create = () =>
    withNewTemplateName((name) => createTemplate(makeBlankTemplate(name))).then((row) => {
      notePlanEditorSource(row.id, 'blank');
      openTemplateEditor(HABIT_LIBRARY, row);
    }, showErrorToast);
  useCreateRequest('habit-template', create);

  return (
    <PlainLibraryList
      library={HABIT_LIBRARY}
      onCreate={create}
      onDelete={deleteTemplate}
      badges={(item) => (
        <>
          <HabitKindBadge kind={item.kind} />
          <Badge variant="muted">{habitScheduleLabel(item, t)}</Badge>
          {item.measurable && item.metricKey && (
            <Badge variant="info">
              {t('habits.list.measure', { key: nameFor(item.metricKey) })}
            </Badge>
          )}
        </>
      )}
    />
  );
}
