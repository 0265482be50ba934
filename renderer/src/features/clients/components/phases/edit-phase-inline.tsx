/*
 * Shows a phase's edit form in a card. On mount the card is scrolled into view, and one ref serves
 * both that scroll and the focus hook. Saving goes to the shared editing object under the phase's
 * id, and cancelling clears which phase is being edited there. An unavailable phase keeps its form
 * on screen, with a notice and submit disabled.
 */
import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { PhaseForm } from '@/features/phases/components/phase-form';
import type { PhaseCardVM } from '@/features/phases/lib/phase-records';
import { useEditorFocus } from '@/hooks/use-editor-focus';
import type { PhaseEditing } from '../../hooks/use-phase-editing';

interface EditPhaseInlineProps {
  phase: PhaseCardVM;
  editing: PhaseEditing;
  /** The phase is gone, or its list can't be read. */
  unavailable: boolean;
}

export function EditPhaseInline({ phase, editing, unavailable }: EditPhaseInlineProps) {
  const { t } = useTranslation();
  const card = useRef<HTMLElement>(null);
  useEditorFocus(card);
  // The empty dependency list limits the scroll to mounting, so a re-render during typing doesn't
  // move the page.
  useEffect(() => {
    card.current?.scrollIntoView({ block: 'start' });
  }, []);
  return (
    <section
      ref={card}
      className="flex scroll-mt-48 flex-col gap-3 rounded-card border border-hairline px-4 py-3"
    >
      <h3 className="font-semibold">{t('clients.phases.editPhase')}</h3>
      {unavailable && <p role="status">{t('clients.phases.editUnavailable')}</p>}
      <PhaseForm
        initial={phase}
        submitLabel={t('common.save')}
        busy={editing.isBusy}
        submitDisabled={unavailable}
        // Half a number would become what the client is to reach.
        guardUnsavedChanges="ask"
        onSubmit={(form, before) => editing.update(phase.id, form, before)}
        onCancel={() => editing.setEdited(undefined)}
      />
    </section>
  );
}
