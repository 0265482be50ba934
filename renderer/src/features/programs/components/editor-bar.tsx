/*
 * Shows the head of the program editor: the name field, badges for the publishing and saving
 * state, undo, save and whatever actions the parent adds. It only displays and forwards: the draft
 * and its saving belong to the editor object passed in. A failure to save the draft appears below
 * the bar with a way to retry.
 */
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { Badge, Button, ErrorState, Input } from '@/components/ui';
import type { BadgeVariant } from '@/components/ui/badge';
import { GlyphButton } from '@/components/ui/glyph-button';
import type { studioStatus } from '../lib/studio-shelf';

interface EditorBarProps {
  /**
   * Shown and passed on as typed, up to 200 characters. A name of only spaces gets an error on the
   * field but still reaches `onName`.
   */
  name: string;
  onName: (name: string) => void;
  editor: {
    /**
     * `saveError` must be exactly null when there is none, as any other value, undefined included,
     * shows the error. `undo` is handed over as a bare click handler, so it can't rely on `this`.
     * A retry that fails again is caught here, so the rejection doesn't go unhandled.
     */
    draft: { canUndo: boolean; undo(): void; flush(): Promise<void>; saveError: unknown };
    /**
     * The save button is disabled while this is true.
     */
    isSaved: boolean;
    /**
     * Takes precedence over `isSaved`: a waiting edit shows only the waiting badge, not the one
     * for local changes.
     */
    isWaiting: boolean;
    save(): void;
  };
  status: ReturnType<typeof studioStatus>;
  /** What becomes of an edit. */
  hint: string | false;
  /**
   * Governs only the save button; the name and undo stay usable without it.
   */
  canWrite: boolean;
  /** Further actions. */
  children: ReactNode;
}

/**
 * A status that isn't listed gets undefined, and so the badge's default look.
 */
const VARIANTS: Partial<Record<EditorBarProps['status'], BadgeVariant>> = {
  published: 'success',
  unpublished: 'warning',
};

export function EditorBar({
  name,
  onName,
  editor,
  status,
  hint,
  canWrite,
  children,
}: EditorBarProps) {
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
        <Badge variant={VARIANTS[status]}>{t(`programStudio.${status}`)}</Badge>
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
        {hint && <p className="w-full text-2xs text-foreground-muted">{hint}</p>}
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
