/*
 * Edits a client's first and last name in a dialog and stores both together with the full name
 * built from them. The dialog closes after a successful save; while one is pending it can be
 * neither dismissed nor cancelled.
 */
import { type FormEvent, useId, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Button } from '@/components/ui/button';
import { Dialog } from '@/components/ui/dialog';
import { Input } from '@/components/ui/input';
import { useEntityUpdate } from '@/hooks/use-entity';
import type { Profile } from '@/stores/lookup-store';

interface ClientNameDialogProps {
  client: Profile;
  onClose: () => void;
}

export function ClientNameDialog({ client, onClose }: ClientNameDialogProps) {
  const { t } = useTranslation();
  // The save button stands in the footer, outside the form element. This id connects the two, so a
  // click on it also runs submit.
  const formId = useId();
  // Read once on mount: a profile that changes while the dialog is open doesn't overwrite what is
  // being typed.
  const [first, setFirst] = useState(client.first_name ?? '');
  const [last, setLast] = useState(client.last_name ?? '');
  const save = useEntityUpdate('profiles', {
    successMessage: t('clients.nameSaved'),
    onSuccess: onClose,
  });
  const names = { first_name: first.trim(), last_name: last.trim() };
  // The outer trim removes the blank left by a missing part: "" and "Berg" give "Berg". Two empty
  // parts give "", which disables saving.
  const fullName = `${names.first_name} ${names.last_name}`.trim();

  const submit = (event: FormEvent) => {
    // Otherwise the browser would submit the form itself and reload the page.
    event.preventDefault();
    save.mutate({ id: client.id, updates: { ...names, full_name: fullName } });
  };
  return (
    <Dialog
      open
      onClose={onClose}
      dismissable={!save.isPending}
      title={t('clients.editName')}
      footer={
        <>
          <Button variant="ghost" onClick={onClose} disabled={save.isPending}>
            {t('common.cancel')}
          </Button>
          <Button type="submit" form={formId} loading={save.isPending} disabled={!fullName}>
            {t('common.save')}
          </Button>
        </>
      }
    >
      <form id={formId} onSubmit={submit} className="grid grid-cols-2 gap-4">
        <Input
          label={t('clients.firstName')}
          value={first}
          onChange={(event) => setFirst(event.target.value)}
        />
        <Input
          label={t('clients.lastName')}
          value={last}
          onChange={(event) => setLast(event.target.value)}
        />
      </form>
    </Dialog>
  );
}
