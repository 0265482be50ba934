import { useRef, useState } from 'react';
import type { AssignmentMode } from '@/components/library/assignment-dialog';
import { hasUnreadableEntry } from '@/lib/editors/unreadable-entry';
import type { CopySource } from '../components/plan-copy-source';
import { type PlanPeriod, periodErrors } from '../lib/plan-assignment';

export interface AssignPlanFormProps {
  clientId: string;
  contractId: string;
  initialStartDate: string;
  onClose: () => void;
  onAssigned: (planId: string, mode: AssignmentMode) => void;
}

/**
 * What every form that assigns a plan keeps: the way chosen, its template or source, and the
 * period. `impliedStart` is the day on which a plan without a start date begins.
 */
export function useAssignmentDraft(
  initialStartDate: string,
  impliedStart: (mode: AssignmentMode) => string,
) {
  const [mode, setMode] = useState<AssignmentMode>('template');
  const [templateId, setTemplateId] = useState<string | null>(null);
  const [copied, setCopied] = useState<CopySource>({ clientId: null, planId: null });
  const [period, setPeriod] = useState<PlanPeriod>({ startDate: initialStartDate, endDate: '' });
  const [wasSubmitted, setSubmitted] = useState(false);
  const fields = useRef<HTMLDivElement>(null);
  const errors = periodErrors({ ...period, startDate: period.startDate || impliedStart(mode) });
  return {
    mode,
    setMode,
    templateId,
    setTemplateId,
    copied,
    setCopied,
    period,
    wasSubmitted,
    setSubmitted,
    /** For the moment of submitting: a half-typed date, which would count as none, is told so. */
    hasValidPeriod: () =>
      !hasUnreadableEntry(fields.current) && !errors.startDate && !errors.endDate,
    /** For `PlanAssignmentDates`. Errors show once the user has tried to submit. */
    dates: {
      ...period,
      fields,
      errors: wasSubmitted ? errors : {},
      onStartDateChange: (startDate: string) => setPeriod({ ...period, startDate }),
      onEndDateChange: (endDate: string) => setPeriod({ ...period, endDate }),
    },
  };
}

export type AssignmentDates = ReturnType<typeof useAssignmentDraft>['dates'];
