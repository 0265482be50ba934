/*
 * Adds a trainer to several clients or changes their trainer, in one dialog with a button for each
 * way. Both buttons share the chosen trainer and the run from `useForMany`, and differ only in the
 * write, the label and the message. Below the choice stand the trainers whom the clients still
 * left have now, so the user sees what a change would affect.
 */
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Concerned } from '@/components/concerned';
import { Button, Dialog, Select } from '@/components/ui';
import { OutsideTeamNote } from '@/features/admin/components/outside-team-note';
import { useClients } from '@/hooks/use-clients';
import { useColleagueNameResolver } from '@/hooks/use-colleague-name';
import { type ForManyProps, useForMany } from '@/hooks/use-for-many';
import { nameList } from '@/lib/name-list';
import { useCoachOptions } from '../../hooks/use-coach-options';
import { addTrainer, changeTrainer } from '../../lib/bulk-actions';

/**
 * The keys double as the last part of the success message's key under `clients.bulk`, so renaming
 * one means renaming its wording too.
 */
const WAYS = {
  trainerAdded: { write: addTrainer, label: 'clients.list.addTrainer', variant: 'secondary' },
  trainerChanged: { write: changeTrainer, label: 'clients.list.change', variant: 'primary' },
} as const;

export function TrainerPicker(props: ForManyProps) {
  const { t } = useTranslation();
  const { left, failure, isBusy, run, close } = useForMany(props);
  // Empty until someone is chosen, which disables both buttons and leaves the note about trainers
  // outside the team without ids.
  const [trainerId, setTrainerId] = useState('');
  const { clients } = useClients();
  const nameOf = useColleagueNameResolver();
  // Looks up the clients still left in the loaded list, as the items passed in are not used for
  // their trainers. A client not in that list adds no names. Each name is wrapped in an object
  // because `nameList` is given named items.
  const trainers = clients
    .filter(({ id }) => left.some((client) => client.id === id))
    .flatMap((client) => client.trainers)
    .map(({ id }) => ({ name: nameOf(id) }));
  // Starts the run for one way. The trainer id is the one of the render in which the button was
  // pressed, so all clients of the run get the same trainer.
  const assign = (way: keyof typeof WAYS) =>
    run({
      write: ({ id }) => WAYS[way].write(id, trainerId),
      entities: ['clientTrainerAssignments'],
      done: ({ length: count }) => t(`clients.bulk.${way}`, { count }),
    });
  // While the run is busy, the dialog cannot be dismissed and all its buttons are disabled.
  return (
    <Dialog
      open
      onClose={close}
      dismissable={!isBusy}
      title={t('clients.list.trainerAssignment')}
      description={<Concerned left={left} failure={failure} />}
      footer={
        <>
          <Button variant="ghost" disabled={isBusy} onClick={close}>
            {t('common.cancel')}
          </Button>
          {(['trainerAdded', 'trainerChanged'] as const).map((way) => (
            <Button
              key={way}
              variant={WAYS[way].variant}
              disabled={!trainerId || isBusy}
              onClick={() => assign(way)}
            >
              {t(WAYS[way].label)}
            </Button>
          ))}
        </>
      }
    >
      <Select
        aria-label={t('clients.list.selectTrainer')}
        placeholder={t('clients.list.selectTrainer')}
        hint={t('clients.list.trainerAssignmentHint')}
        options={useCoachOptions()}
        value={trainerId}
        onChange={({ target }) => setTrainerId(target.value)}
      />
      <OutsideTeamNote trainerIds={trainerId ? [trainerId] : []} />
      <p className="wrap-anywhere mt-2 text-foreground-muted empty:hidden">
        {trainers.length > 0 && t('clients.list.trainersNow', { names: nameList(t, trainers) })}
      </p>
    </Dialog>
  );
}
