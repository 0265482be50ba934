import { type ReactNode, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { UIcon } from '@/components/ui/uicon';
import { useEditorTabType } from '@/hooks/use-editor-tab-title';
import { PlanEditorContext, type PlanEditorContextProps } from './plan-editor-context';

export interface PlanEditorHeaderProps extends PlanEditorContextProps {
  nameField: ReactNode;
  /** Further fields, folded away until asked for. */
  metadata: ReactNode;
  metadataLabel: string;
  description?: string | null | undefined;
  actions?: ReactNode;
}

export function PlanEditorHeader({
  nameField,
  metadata,
  metadataLabel,
  description,
  actions,
  ...context
}: PlanEditorHeaderProps) {
  const { t } = useTranslation();
  const fieldsId = useId();
  const [isOpen, setOpen] = useState(false);
  // In a client's workspace the plan's row above already shows the name.
  const isEmbedded = useEditorTabType() === 'client-detail' && context.mode === 'plan';
  const verb = t(isOpen ? 'common.close' : 'common.edit');
  return (
    <header className="flex shrink-0 flex-col gap-4">
      <div className="flex min-h-8 flex-wrap items-center gap-x-3">
        <PlanEditorContext {...context} />
        <div className="min-w-0 flex-1">{!isEmbedded && nameField}</div>
        {actions}
        <Button
          type="button"
          variant="ghost"
          aria-expanded={isOpen}
          aria-controls={fieldsId}
          aria-label={`${verb}: ${metadataLabel}`}
          title={(!isOpen && description) || undefined}
          onClick={() => setOpen(!isOpen)}
        >
          <UIcon name={isOpen ? 'caret-up' : 'edit'} size={14} />
          {isOpen ? verb : metadataLabel}
        </Button>
      </div>
      {/* Hidden, not unmounted: the fields may hold drafts. */}
      <div id={fieldsId} hidden={!isOpen} className="flex flex-col gap-4">
        {isEmbedded && nameField}
        {metadata}
      </div>
    </header>
  );
}
