/*
 * Lists the phase templates and lets the user create, open and delete them. The shared library
 * list does the drawing, with PHASE_LIBRARY telling it what to show, while this page supplies the
 * writes and the badges. Creating stores a blank template first and then opens the editor on the
 * stored result.
 */
import { todayLocalKey } from '@shared/text/format-date';
import { useTranslation } from 'react-i18next';
import { openTemplateEditor } from '@/components/library/plain-library';
import { PlainLibraryList } from '@/components/library/plain-library-list';
import { Badge } from '@/components/ui';
import { useAction } from '@/hooks/use-action';
import { useAuthStore } from '@/stores/auth-store';
import { PhaseIntentBadge } from '../components/phase-intent-badge';
import { useCreatePhase, useDeletePhase } from '../hooks/use-phase-writes';
import { PHASE_LIBRARY } from '../lib/phase-library';
import { emptyPhaseForm } from '../lib/phase-records';

export function PhaseTemplateListPage() {
  const { t } = useTranslation();
  const userId = useAuthStore((auth) => auth.userId ?? '');
  const { createPhase } = useCreatePhase();
  const { deletePhase } = useDeletePhase();
  const { run } = useAction();

  async function create(): Promise<void> {
    // Order matters: the name and `isTemplate` come after the spread so that they win over
    // whatever the empty form holds. Without the flag the record would be written with the form's
    // own value.
    const blank = {
      ...emptyPhaseForm(todayLocalKey()),
      name: t('phases.list.newName'),
      isTemplate: true,
    };
    // The editor needs what createPhase resolves to, so a rejected write opens nothing and the
    // error passes on to `run`.
    openTemplateEditor(PHASE_LIBRARY, await createPhase(blank, userId));
  }

  return (
    <PlainLibraryList
      library={PHASE_LIBRARY}
      onCreate={() => run(create)}
      onDelete={deletePhase}
      badges={({ intent, targetOutcomes: { length: count } }) => (
        <>
          <PhaseIntentBadge intent={intent} />
          {count > 0 && <Badge variant="muted">{t('phases.list.outcomeCount', { count })}</Badge>}
        </>
      )}
    />
  );
}
