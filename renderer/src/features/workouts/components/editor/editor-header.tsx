import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { PlanEditorHeader } from '@/components/layout/plan-editor-header';
import { Textarea } from '@/components/ui';
import type { WorkoutStructure } from '../../lib/structure-operations';
import { DictationButton } from '../dictation/dictation-button';
import { useEditorScope } from './editor-scope';
import { NameField } from './name-field';

interface EditorHeaderProps {
  structure: WorkoutStructure;
  savedName: string;
  status: ReactNode;
  flush: () => Promise<void>;
  onDictated: (entryIds: readonly string[]) => void;
}

/** The fields of the template or plan itself, and the dictation of new entries. */
export function EditorHeader({
  structure,
  savedName,
  status,
  flush,
  onDictated,
}: EditorHeaderProps) {
  const { t } = useTranslation();
  const { operations, readOnly, plan } = useEditorScope();
  const { name, description, days } = structure;
  return (
    <PlanEditorHeader
      mode={plan ? 'plan' : 'template'}
      name={savedName}
      clientId={plan?.clientId ?? null}
      status={status}
      description={description}
      metadataLabel={t('workouts.editor.details')}
      nameField={
        <NameField
          aria-label={t('workouts.templateList.name')}
          name={name}
          readOnly={readOnly}
          onRename={operations.rename}
          className="field-sizing-content w-auto min-w-[min(100%,20rem)] max-w-full font-semibold text-sm"
        />
      }
      metadata={
        <Textarea
          label={t('workouts.templateList.description')}
          readOnly={readOnly}
          value={description ?? ''}
          onChange={({ target }) => operations.describe(target.value || null)}
          className="max-w-160"
        />
      }
      actions={!readOnly && <DictationButton days={days} flush={flush} onAdded={onDictated} />}
    />
  );
}
