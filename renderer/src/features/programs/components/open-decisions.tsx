/*
 * Lists the open decisions of one instance, each as a notice with a button to dismiss and one to
 * accept. It reads the decisions itself, but takes the references from the caller's draft, so a
 * label or unit edited there shows here at once. A verdict is not written here: it goes to
 * `onReview` together with its decision.
 */
import type { StudioReference } from '@shared/programs/studio-source';
import { useTranslation } from 'react-i18next';
import { Button, ErrorState } from '@/components/ui';
import { useClientDay } from '@/hooks/use-client-day';
import { formatDate, NO_VALUE } from '@/lib/format';
import type { InstanceEditor, OpenInstance } from '../hooks/use-instance-editor';
import { useStudioDecisions } from '../hooks/use-studio-reads';
import { formatStudioQuantity } from '../lib/studio-values';
import { StudioNotice } from './studio-notice';

interface OpenDecisionsProps {
  open: OpenInstance;
  references: readonly StudioReference[];
  /**
   * Blocks the verdict buttons only. The retry button of a failed read stays usable.
   */
  disabled: boolean;
  onReview: InstanceEditor['review'];
}

/** The changes of a client's references that a rule has proposed and nobody has reviewed. */
export function OpenDecisions({
  open: { scope, contractId, clientId, initial },
  references,
  disabled,
  onReview,
}: OpenDecisionsProps) {
  const { t } = useTranslation();
  // The day is the client's, not the viewer's: 12:00 UTC on 28 December is already 29 December for
  // a client at UTC+14.
  const { timezone } = useClientDay(clientId);
  // Until there is data the list is empty. An error does not hide decisions that were read before:
  // both are shown.
  const { data = [], error, refetch } = useStudioDecisions(scope, contractId, initial.id);
  return (
    <>
      {error && (
        <ErrorState
          variant="compact"
          title={t('programStudio.decisionsFailed')}
          error={error}
          onRetry={refetch}
        />
      )}
      {data
        .filter(({ status }) => status === 'open')
        .map((decision) => {
          const { id, reference_key, from, to, created_at } = decision;
          // The draft may no longer hold the reference that a decision is about. The notice then
          // names it by its key and gives no unit, instead of dropping the decision.
          const { label = reference_key, unit = '' } =
            references.find(({ key }) => key === reference_key) ?? {};
          return (
            <StudioNotice
              key={id}
              text={t('programStudio.decision', {
                day: formatDate(created_at, NO_VALUE, timezone),
                label,
                from: formatStudioQuantity(from, unit),
                to: formatStudioQuantity(to, unit),
              })}
            >
              {(['dismissed', 'accepted'] as const).map((verdict) => (
                <Button
                  key={verdict}
                  variant="secondary"
                  size="sm"
                  disabled={disabled}
                  onClick={() => onReview(decision, verdict)}
                >
                  {t(`programStudio.verdict.${verdict}`)}
                </Button>
              ))}
            </StudioNotice>
          );
        })}
    </>
  );
}
