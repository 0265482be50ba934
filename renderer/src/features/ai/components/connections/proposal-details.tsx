/*
 * Lays out a proposal for reading before it is applied: heading, sessions with their number of
 * exercises, rationale, then each step with its fields. The helpers from proposal-preview derive
 * all of this from the proposal, and nothing here can change it.
 */
import type { AiChangeStep, AiProposal } from '@shared/ai/records';
import { useTranslation } from 'react-i18next';
import { changesOf, headingOf, sessionsOf, withBlanks } from '../../lib/proposal-preview';

/**
 * Maps each operation to its label; create and special share one, as both read as a new entry.
 */
const OPERATION_KEYS = {
  delete: 'ai.deleteEntry',
  update: 'ai.change',
  create: 'ai.newEntry',
  special: 'ai.newEntry',
} as const;

/** Exactly what approving the proposal would write. */
export function ProposalDetails({ proposal }: { proposal: AiProposal }) {
  const { t } = useTranslation();
  // Also compared with the rationale below, which is left out when it is the same text, so that it
  // doesn't appear twice.
  const heading = headingOf(proposal);
  return (
    <div className="wrap-anywhere space-y-1 border-hairline border-t pt-3">
      <p className="whitespace-break-spaces font-medium">{heading}</p>
      {sessionsOf(proposal).map(({ name, count }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a proposal never changes
        <p key={index}>
          {name} · {t('ai.exerciseCount', { count })}
        </p>
      ))}
      {proposal.rationale !== heading && (
        <p className="whitespace-break-spaces text-foreground-muted">{proposal.rationale}</p>
      )}
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard must be able to scroll it */}
      <section tabIndex={0} aria-label={t('ai.steps')} className="max-h-96 overflow-y-auto">
        {proposal.steps.map((step) => (
          <Step key={step.id} step={step} />
        ))}
      </section>
    </div>
  );
}

/**
 * A delete prints the whole old record as JSON, since that is what would be lost. Field rows show
 * the old value struck through above the new one; where before is undefined, only the new value
 * stands. A step without a label is named after its table.
 */
function Step({ step }: { step: AiChangeStep }) {
  const { t } = useTranslation();
  return (
    <div className="border-hairline border-b py-2 last:border-0">
      <h4 className="font-medium">
        {step.label ?? withBlanks(step.table)} · {t(OPERATION_KEYS[step.operation])}
      </h4>
      {step.operation === 'delete' && (
        <pre className="whitespace-break-spaces text-2xs">
          {JSON.stringify(step.before, null, 2)}
        </pre>
      )}
      <dl className="text-2xs">
        {changesOf(step).map(({ field, before, after }) => (
          <div key={field} className="grid grid-cols-[10rem_1fr] gap-x-3 py-0.5">
            <dt className="text-foreground-muted">{field}</dt>
            <dd className="whitespace-break-spaces">
              {before !== undefined && <del className="block text-foreground-subtle">{before}</del>}
              {after}
            </dd>
          </div>
        ))}
      </dl>
    </div>
  );
}
