/*
 * Draws one row of the setup guide, with its icon, state and buttons. It keeps no state: what it
 * shows is derived from the step and the decisions, and clicks go to the parent's callbacks,
 * except for retrying, which the step itself provides.
 */
import { useTranslation } from 'react-i18next';
import { Button, UIcon } from '@/components/ui';
import type { useSetupSteps } from '../../hooks/use-setup-steps';
import type { SetupDecisions } from '../../lib/setup-decisions-store';
import { setupStepState } from '../../lib/setup-steps';

/**
 * Taken from what the hook returns, so the row's type follows the hook.
 */
export type GuidedStep = ReturnType<typeof useSetupSteps>[number];

interface SetupStepRowProps {
  step: GuidedStep;
  decisions: SetupDecisions;
  canDecide: boolean;
  onOpen: () => void;
  /**
   * Names the list in which this step is toggled; the same call marks it and takes the mark back.
   */
  onFlip: (list: 'reviewed' | 'omitted') => void;
}

/** One step of the setup guide, and what the coach has decided about it. */
export function SetupStepRow({ step, decisions, canDecide, onOpen, onFlip }: SetupStepRowProps) {
  const { t } = useTranslation();
  const isOmitted = decisions.omitted.includes(step.id);
  const isReviewed = decisions.reviewed.includes(step.id);
  // Leaving out wins over the rest: a step with a count of 2 that is omitted gets the minus icon,
  // not the check. Otherwise a review is enough, even with a count of 0.
  const isDone = !isOmitted && (isReviewed || Boolean(step.count));
  // An omitted step has to be included again before it can be opened or reviewed from here.
  return (
    <li className="flex min-h-9 flex-wrap items-center gap-x-2">
      <UIcon
        name={isDone ? 'check-circle' : isOmitted ? 'minus-circle' : 'circle'}
        className={isDone ? 'text-success-ink' : 'text-foreground-subtle'}
      />
      <span className="w-44 font-medium">{t(`clients.onboarding.steps.${step.id}`)}</span>
      <span className="flex-1 text-foreground-muted">
        {t(`clients.onboarding.state.${setupStepState(step, decisions)}`)}
      </span>
      {step.hasFailed && (
        <Button variant="ghost" size="sm" onClick={step.retry}>
          {t('common.retry')}
        </Button>
      )}
      {!isOmitted && (
        <Button variant="secondary" size="sm" onClick={onOpen}>
          {t('clients.onboarding.open')}
        </Button>
      )}
      <Button
        variant="ghost"
        size="sm"
        className="w-36"
        disabled={!canDecide || !step.isSettled || isOmitted}
        onClick={() => onFlip('reviewed')}
      >
        {t(isReviewed ? 'clients.onboarding.reviewAgain' : 'clients.onboarding.markReviewed')}
      </Button>
      <Button
        variant="ghost"
        size="sm"
        className="w-24"
        disabled={!canDecide}
        onClick={() => onFlip('omitted')}
      >
        {t(isOmitted ? 'clients.onboarding.include' : 'clients.onboarding.omit')}
      </Button>
    </li>
  );
}
