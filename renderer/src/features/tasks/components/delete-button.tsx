import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ConfirmDialog } from '@/components/ui';
import { GlyphButton } from '@/components/ui/glyph-button';
import { useAction } from '@/hooks/use-action';

/** Asks first. After a failure the question stays open. */
export function DeleteButton({
  name,
  onDelete,
}: {
  name: string;
  onDelete: () => Promise<unknown>;
}) {
  const { t } = useTranslation();
  const [isAsking, setAsking] = useState(false);
  const { run, isBusy } = useAction();
  return (
    <>
      <GlyphButton icon="trash" label={t('common.delete')} onClick={() => setAsking(true)} />
      <ConfirmDialog
        open={isAsking}
        variant="danger"
        title={t('common.delete')}
        message={t('tasks.form.deleteMessage', { name })}
        confirmLabel={t('common.delete')}
        loading={isBusy}
        onCancel={() => setAsking(false)}
        onConfirm={() => run(() => onDelete().then(() => setAsking(false)))}
      />
    </>
  );
}
