/*
 * Shows a client's goals as cards and swaps in a form to add or edit one. The query supplies the
 * list, while two local states say whether the form for a new goal is open and which goal is being
 * edited. A setup request from elsewhere can open the form for a new goal. Saving and deleting go
 * through mutations whose promises are handed to the forms and cards.
 */
import { todayLocalKey } from '@shared/text/format-date';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ReadView } from '@/components/read-view';
import { Button, EmptyState, UIcon } from '@/components/ui';
import type { PanelProps } from '@/features/contribution';
import { useWorkspaceContract } from '@/hooks/use-client-contracts';
import { useClientGoals } from '@/hooks/use-client-goals';
import { useClientSetupIntent, useOncePerRequest } from '@/hooks/use-client-setup-intent';
import { useEntityCreate, useEntityDelete } from '@/hooks/use-entity';
import { GoalCard } from '../components/goals/goal-card';
import { GoalForm } from '../components/goals/goal-form';
import { useGoalUpdate } from '../hooks/use-goal-update';
import { completionColumns, type Goal, goalColumns } from '../lib/goal-form';

export function ClientGoalsPanel({ clientId }: PanelProps) {
  const { t } = useTranslation();
  const goals = useClientGoals(clientId);
  const [isAdding, setAdding] = useState(false);
  // Keeps the whole goal, not just its id, so that the form can still be drawn after the goal has
  // left the list.
  const [edited, setEdited] = useState<Goal>();
  const create = useEntityCreate('clientGoals');
  const update = useGoalUpdate();
  const remove = useEntityDelete('clientGoals');
  const request = useClientSetupIntent(
    'goals',
    clientId,
    useWorkspaceContract(clientId).contract?.id,
  );
  // Reacts to a request to create; one with another action leaves the form as it is.
  useOncePerRequest(request, ({ action }) => action === 'create' && setAdding(true));

  // While nothing is loaded this is empty, so a goal under edit that is not in it counts as gone.
  const listed = goals.data ?? [];
  // An edit under way keeps its place on screen even when its goal has gone.
  const isGone = edited !== undefined && !listed.some(({ id }) => id === edited.id);
  // A goal that has gone is put back at the front under the same key, so React keeps its form and
  // what was typed there; the form is told that the goal is unavailable, as it also is after a
  // failed read. During an edit the other cards get no onEdit, which limits editing to one goal at
  // a time. The cards stand outside ReadView, so its loading or error display cannot replace an
  // open form.
  return (
    <div className="flex max-w-160 flex-col gap-3">
      {isAdding ? (
        <GoalForm
          clientId={clientId}
          onClose={() => setAdding(false)}
          onSave={(values) =>
            create.mutateAsync({
              user_id: clientId,
              entry_date: todayLocalKey(),
              ...goalColumns(values),
              ...completionColumns(values.status),
            })
          }
        />
      ) : (
        <Button variant="secondary" size="sm" className="self-end" onClick={() => setAdding(true)}>
          <UIcon name="plus" size={14} />
          {t('clients.goals.addGoal')}
        </Button>
      )}
      <ReadView read={goals}>
        {({ length }) =>
          length === 0 &&
          !isAdding && (
            <EmptyState
              icon="flag"
              title={t('clients.goals.empty')}
              description={t('clients.goals.emptyHint')}
            />
          )
        }
      </ReadView>
      {(isGone ? [edited, ...listed] : listed).map((goal) =>
        goal.id === edited?.id ? (
          <GoalForm
            key={goal.id}
            clientId={clientId}
            goal={goal}
            unavailable={isGone || goals.isError}
            onClose={() => setEdited(undefined)}
            onSave={(...edit) => update(goal, ...edit)}
          />
        ) : (
          <GoalCard
            key={goal.id}
            goal={goal}
            onEdit={edited ? undefined : () => setEdited(goal)}
            onDelete={() => remove.mutateAsync(goal.id)}
          />
        ),
      )}
    </div>
  );
}
