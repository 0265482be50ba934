/**
 * Counts a job as active only while pending or running; an unknown status is inactive.
 */
export type AnalyticsJobStatus = 'pending' | 'running' | 'completed' | 'failed' | 'cancelled';

export const isActiveJob = ({ status }: { readonly status: string }): boolean =>
  status === 'pending' || status === 'running';
