/*
 * Shows the proposals as cards, the open ones first, and lets the trainer preview, reject or apply
 * them. A card joins the proposal with its last operation, and that operation's status decides the
 * badge, the messages and whether there are buttons. Applying needs the preview open, then passes
 * the exercise gate, then approves exactly the revision on the card. The list keeps which preview
 * is open, so there is one at most.
 */
import {
  type AiOperation,
  type AiOperationStatus,
  type AiProposal,
  type AiUiState,
  isOpenProposal,
} from '@shared/ai/records';
import { textOrNull } from '@shared/core/guards';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { toast } from 'sonner';
import { Badge, type BadgeVariant } from '@/components/ui/badge';
import { Button } from '@/components/ui/button';
import { usePromotionGate } from '@/features/exercises/hooks/use-promotion-gate';
import { showSuccessToast } from '@/lib/feedback';
import { formatDateTime } from '@/lib/format';
import { callAi } from '@/lib/ipc/ai';
import { trackUsage } from '@/lib/usage/reporting';
import type { AiPageAction } from '../../hooks/use-ai-state';
import { aiDraftKindUsage } from '../../lib/chat-usage';
import { ProposalDetails } from './proposal-details';

/**
 * Being a Record over all statuses, it fails to compile when a new one has no tone. The two extra
 * keys serve proposals that have no operation.
 */
const TONES: Readonly<Record<AiOperationStatus | 'draft' | 'discarded', BadgeVariant>> = {
  draft: 'default',
  discarded: 'default',
  awaiting_approval: 'warning',
  running: 'info',
  sync_pending: 'info',
  partial: 'danger',
  completed: 'success',
  failed: 'danger',
  rejected: 'default',
};

/** Nothing is written where the data aren't those of the preview any more. */
const failureOf = ({ error }: Pick<AiOperation, 'error'>) =>
  error === 'version_conflict' ? 'ai.outdated' : 'ai.executionFailed';

export function ProposalList({ state, action }: { state: AiUiState; action: AiPageAction }) {
  const { t } = useTranslation();
  // Holds a revision and not an id. If a proposal is revised while its preview is open, the
  // preview closes, and applying stays disabled until the new content has been opened.
  const [openRevision, setOpenRevision] = useState<string | null>(null);
  if (state.proposals.length === 0) {
    return <p className="text-foreground-muted">{t('ai.noProposals')}</p>;
  }
  // One that arrives comes after those that wait, whose buttons may be about to be pressed.
  const shown = [
    ...state.proposals.filter(isOpenProposal),
    ...state.proposals.filter((each) => !isOpenProposal(each)).reverse(),
  ];
  return (
    <div className="space-y-3 pt-1">
      {shown.map((proposal) => {
        // A client that is no longer in the state is shown by its id; a missing connection just
        // leaves the author out. Of several operations for one proposal, the last in the list
        // counts.
        const { id, revision, clientId, connectionId } = proposal;
        return (
          <ProposalCard
            key={id}
            proposal={proposal}
            operation={state.operations.findLast(({ proposalId }) => proposalId === id)}
            clientName={state.clients.find((each) => each.id === clientId)?.name ?? clientId}
            author={state.connections.find((each) => each.id === connectionId)?.name}
            isOpen={openRevision === revision}
            onToggle={() => setOpenRevision(openRevision === revision ? null : revision)}
            action={action}
          />
        );
      })}
    </div>
  );
}

interface ProposalCardProps {
  proposal: AiProposal;
  operation: AiOperation | undefined;
  clientName: string;
  author: string | undefined;
  isOpen: boolean;
  onToggle: () => void;
  action: AiPageAction;
}

function ProposalCard(props: ProposalCardProps) {
  const { proposal, operation, clientName, author, isOpen, onToggle, action } = props;
  const { t } = useTranslation();
  // The operation outranks the proposal: one that is discarded but has a completed operation shows
  // as completed. Only without an operation does the proposal's own state decide.
  const status = operation?.status ?? (proposal.state === 'discarded' ? 'discarded' : 'draft');
  // Only the trainer's own refusal has no reason.
  const hasLapsed = operation?.status === 'rejected' && operation.error !== null;
  const title = `${t(`ai.actions.${proposal.action}`)} · ${clientName}`;
  // Its dialog is rendered in this card, because apply waits on the gate and the trainer needs
  // somewhere to answer.
  const gate = usePromotionGate();

  // Has two ways to fail. A rejected call goes to the handler of action.run, while an operation
  // that ends as failed or partial is a normal result and is reported here.
  async function apply(operationId: string): Promise<void> {
    // One entry for each step, in order, so the same exercise can occur more than once.
    const exercises = proposal.steps.map(({ values }) => textOrNull(values.exercise_id));
    // Not admitted means nothing is approved; the operation goes on waiting and the trainer can
    // try again.
    if (!(await gate.admit(exercises))) return;
    // The revision goes along with the operation, which ties the approval to the content this card
    // was rendered with.
    const outcome = await callAi((ai) => ai.approve(operationId, proposal.revision));
    // This is the status after approving and hides the outer one, which still belongs to the last
    // render.
    const { status } = outcome;
    if (status === 'failed' || status === 'partial') {
      toast.error(t(failureOf(outcome)));
      return;
    }
    // Reached for any other status too, so a change with sync_pending counts as applied, and the
    // message names the status it got.
    trackUsage('ai_draft_applied', { kind: aiDraftKindUsage(proposal.action) });
    showSuccessToast(t(`ai.status.${status}`));
  }

  return (
    <article aria-label={title} className="space-y-3 rounded-card border border-hairline p-3">
      <div className="flex flex-wrap items-center gap-2">
        <div className="min-w-0 flex-1 basis-60">
          <h3 title={title} className="truncate font-medium">
            {title}
          </h3>
          <p className="text-2xs text-foreground-muted">
            {[author, formatDateTime(proposal.createdAt)].filter(Boolean).join(' · ')}
          </p>
        </div>
        <Badge variant={TONES[status]}>{t(hasLapsed ? 'ai.lapsed' : `ai.status.${status}`)}</Badge>
        <Button variant="secondary" size="sm" aria-expanded={isOpen} onClick={onToggle}>
          {t('ai.preview')}
        </Button>
      </div>
      {hasLapsed && <p className="text-foreground-muted">{t('ai.lapsedHint')}</p>}
      {operation?.error && !hasLapsed && (
        <p className="text-danger-ink">
          {t(failureOf(operation))} ({operation.error})
        </p>
      )}
      {isOpen && <ProposalDetails proposal={proposal} />}
      {gate.dialog}
      {operation?.status === 'awaiting_approval' && (
        <div className="flex items-center gap-2">
          <p className="flex-1 text-2xs text-foreground-muted">{!isOpen && t('ai.previewFirst')}</p>
          <Button
            variant="ghost"
            size="sm"
            disabled={action.isBusy}
            onClick={() => action.run(() => callAi((ai) => ai.reject(operation.id)))}
          >
            {t('ai.reject')}
          </Button>
          <Button
            variant="primary"
            size="sm"
            disabled={action.isBusy || !isOpen}
            onClick={() => action.run(() => apply(operation.id))}
          >
            {t('ai.apply')}
          </Button>
        </div>
      )}
    </article>
  );
}
