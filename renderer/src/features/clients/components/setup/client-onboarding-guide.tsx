/*
 * Renders the collapsible setup guide for one client: its steps, the first day for new plans, some
 * hints and the button that finishes it. The outer component reads the decisions stored under a
 * scope, chooses whether the guide appears and starts unfolded, and passes down `decide`, which
 * saves changes under that same scope. The inner component joins the steps with those decisions
 * and turns clicks into saved changes, panel openings and tracking calls. It holds no state
 * itself, so what it draws follows from its props and hooks.
 */
import { dateOnly, laterDay } from '@shared/days/civil-day';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AccordionItem, Badge, Button, Input, UIcon } from '@/components/ui';
import { Disclosure } from '@/components/ui/disclosure';
import { useClientStatusRail } from '@/features/cockpit/hooks/use-client-activity';
import { useClientDay } from '@/hooks/use-client-day';
import type { ClientSetupIntent } from '@/hooks/use-client-setup-intent';
import { useCompanyId } from '@/hooks/use-company-id';
import type { ClientPanelId } from '@/lib/client-panels';
import type { ClientContract } from '@/lib/contract-name';
import { isWholeDay } from '@/lib/editors/unreadable-entry';
import { toggled } from '@/lib/toggled';
import { contractScope } from '@/stores/client-detail-ui-store';
import { useSetupSteps } from '../../hooks/use-setup-steps';
import {
  NO_DECISIONS,
  type SetupDecisions,
  saveSetupDecisions,
  useSetupDecisionsStore,
} from '../../lib/setup-decisions-store';
import { trackSetupGuideStep } from '../../lib/setup-steps';
import { type GuidedStep, SetupStepRow } from './setup-step-row';

/**
 * The guide appears only if at least one of these is in `panelIds`: with just `phases` it renders
 * nothing, with `phases` and `workoutPlan` it does.
 */
const GUIDED_PANELS: readonly ClientPanelId[] = [
  'information',
  'workoutPlan',
  'nutritionPlan',
  'supplementPlan',
];

interface GuideProps {
  clientId: string;
  contract: ClientContract | null;
  /** Those that are open to the user and whose feature the client has: no other step is asked for. */
  panelIds: readonly ClientPanelId[];
  /**
   * When false, marking steps, changing the day and finishing are disabled, but panels can still
   * be opened.
   */
  canDecide: boolean;
  /** The client has just begun: without a plan, the guide unfolds by itself. */
  isNew: boolean;
  onOpen: (intent: ClientSetupIntent) => void;
}

/** Walks the coach through setting a client up. */
export function ClientOnboardingGuide(props: GuideProps) {
  const { t } = useTranslation();
  // Decisions belong to a contract where there is one, so another contract has its own. The
  // client's id serves until then.
  const scope = contractScope(useCompanyId(), props.contract?.id ?? props.clientId);
  const decisions = useSetupDecisionsStore(({ byScope }) => byScope[scope]) ?? NO_DECISIONS;
  const { data: rail } = useClientStatusRail(props.clientId, props.contract?.id);
  // Asked once: the first plan must not fold the guide while the coach is at it.
  const [hadPlan] = useState(() => rail?.currentPlans.some(({ kind }) => kind !== 'phase'));
  // Undefined until the coach toggles the guide or finishes it. From then on the explicit value
  // wins over the default, even when it is false, since `??` replaces only null and undefined.
  const [open, setOpen] = useState<boolean>();
  // Stays below the hooks, because React needs the same hooks to run on each render.
  if (!props.panelIds.some((id) => GUIDED_PANELS.includes(id))) return null;
  return (
    <AccordionItem
      id="setup"
      title={t('clients.onboarding.title')}
      icon={<UIcon name="list-multiple-choice" size={18} />}
      badge={
        decisions.completed && <Badge variant="success">{t('clients.onboarding.completed')}</Badge>
      }
      open={open ?? (props.isNew && !hadPlan)}
      onToggle={(_, next) => setOpen(next)}
      className="border-hairline border-b px-2"
    >
      <GuideSteps
        {...props}
        decisions={decisions}
        decide={(changes) => {
          saveSetupDecisions(scope, changes);
          // Finishing folds the guide and reopening unfolds it. A flipped step or a new day
          // carries no `completed` and must leave the fold alone.
          if (changes.completed !== undefined) setOpen(!changes.completed);
        }}
      />
    </AccordionItem>
  );
}

interface GuideStepsProps extends GuideProps {
  decisions: SetupDecisions;
  decide: (changes: Partial<SetupDecisions>) => void;
}

function GuideSteps({
  clientId,
  contract,
  panelIds,
  canDecide,
  onOpen,
  decisions,
  decide,
}: GuideStepsProps) {
  const { t } = useTranslation();
  // Filtered before both the list and the finish check, so a step the coach can't see never blocks
  // finishing.
  const steps = useSetupSteps(clientId).filter(({ panelId }) => panelIds.includes(panelId));
  const { today } = useClientDay(clientId);
  // With today at 2027-03-01, a contract starting 2027-03-10 proposes that day, while one that
  // started in February proposes today.
  const proposed = laterDay(dateOnly(contract?.start_date) ?? today, today);
  // The proposal applies only while no day is stored. Once the coach has changed the field, its
  // content is kept, even if it isn't a whole day.
  const { omitted, completed, firstDay = proposed } = decisions;
  // Undefined for an incomplete day, which shows the error, disables the finish button and lets
  // panels open without a start date.
  const startDate = isWholeDay(firstDay) ? firstDay : undefined;

  const flip = (list: 'reviewed' | 'omitted', stepId: string) => {
    decide({ [list]: toggled(decisions[list], stepId) });
    // `decisions` is still the one from this render, so this asks whether the step was listed
    // before the toggle. Adding a step is tracked, taking it off again is not.
    if (!decisions[list].includes(stepId))
      trackSetupGuideStep(stepId, list === 'reviewed' ? 'review' : 'omit');
  };
  const open = ({ id, panelId, count }: GuidedStep) => {
    // Only a count of exactly 0 leads to creating. An absent count opens for review, so that an
    // unknown number isn't taken for none.
    const action = id === 'profile' ? 'edit' : count === 0 ? 'create' : 'review';
    onOpen({ panelId, action, startDate, contractId: contract?.id });
    trackSetupGuideStep(id, 'open');
  };

  // The button at the bottom needs a valid first day and each listed step either settled or left
  // out. An unsettled step stops blocking as soon as it is omitted.
  return (
    <div className="flex max-w-rows flex-col gap-3">
      <ol className="divide-y divide-hairline">
        {steps.map((step) => (
          <SetupStepRow
            key={step.id}
            step={step}
            decisions={decisions}
            canDecide={canDecide}
            onOpen={() => open(step)}
            onFlip={(list) => flip(list, step.id)}
          />
        ))}
      </ol>
      <div className="w-52">
        <Input
          type="date"
          label={t('clients.onboarding.firstDay')}
          value={firstDay}
          disabled={!canDecide}
          error={startDate ? undefined : t('clients.onboarding.firstDayInvalid')}
          onChange={({ target }) => decide({ firstDay: target.value })}
        />
      </div>
      {panelIds.includes('phases') && (
        <div className="flex items-center justify-between gap-3 text-foreground-muted">
          {t('clients.onboarding.phaseHint')}
          <Button
            variant="secondary"
            size="sm"
            onClick={() => onOpen({ panelId: 'phases', action: 'review' })}
          >
            {t('clients.onboarding.optionalPhase')}
          </Button>
        </div>
      )}
      <Disclosure title={t('clients.onboarding.connectData')}>
        {(['firstApp', 'watch', 'connectionUnknown'] as const).map((text) => (
          <p key={text} className="pl-[22px] text-foreground-muted">
            {t(`clients.onboarding.${text}`)}
          </p>
        ))}
      </Disclosure>
      <div className="flex items-center justify-between gap-3 text-foreground-muted">
        {t('clients.onboarding.coachDecisionHint')}
        <Button
          variant={completed ? 'secondary' : 'primary'}
          disabled={
            !canDecide ||
            !startDate ||
            steps.some(({ id, isSettled }) => !isSettled && !omitted.includes(id))
          }
          onClick={() => {
            // `completed` keeps its value from before the click on the next line too, so only
            // finishing is tracked, not reopening. No step id is passed, as it concerns the whole
            // guide.
            decide({ completed: !completed });
            if (!completed) trackSetupGuideStep(undefined, 'finish');
          }}
        >
          {t(completed ? 'clients.onboarding.reopen' : 'clients.onboarding.finish')}
        </Button>
      </div>
    </div>
  );
}
