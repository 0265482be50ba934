import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, ErrorState, Input } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';

interface EditorBarProps {
  name: string;
  onName: (name: string) => void;
  editor: {
    draft: { canUndo: boolean; undo(): void; flush(): Promise<void>; saveError: unknown };
    isSaved: boolean;
    isWaiting: boolean;
    save(): void;
  };
  status: ReactNode;
  canWrite: boolean;
  /** Further actions. */
  children: ReactNode;
}

export function EditorBar({ name, onName, editor, status, canWrite, children }: EditorBarProps) {
  const { t } = useTranslation();
  const { draft, isSaved, isWaiting } = editor;
  return (
    <>
      <div className="flex flex-wrap items-center gap-2">
        <div className="w-72">
          <Input
            className="font-semibold"
            aria-label={t('programStudio.name')}
            maxLength={200}
            value={name}
            error={name.trim() ? undefined : t('common.nameRequired')}
            onChange={({ target }) => onName(target.value)}
          />
        </div>
        {status}
        {isWaiting ? (
          <Badge variant="warning">{t('programStudio.waiting')}</Badge>
        ) : (
          !isSaved && <Badge variant="secondary">{t('programStudio.localOnly')}</Badge>
        )}
        <div className="ml-auto flex items-center gap-2">
          <GlyphButton
            icon="undo"
            label={t('common.undo')}
            disabled={!draft.canUndo}
            onClick={draft.undo}
          />
          <Button variant="secondary" disabled={!canWrite || isSaved} onClick={editor.save}>
            {t('common.save')}
          </Button>
          {children}
        </div>
      </div>
      {draft.saveError !== null && (
        <ErrorState
          variant="compact"
          title={t('common.saveFailed')}
          error={draft.saveError}
          onRetry={() => draft.flush().catch(() => {})}
        />
      )}
    </>
  );
}
