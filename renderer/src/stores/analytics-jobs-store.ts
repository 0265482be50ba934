/*
 * Holds this window's copy of the analytics jobs and whether their panel is open. Whole lists and
 * single updates both pass through `setJobs`, which caps the length, and the identity change
 * subscribed to at the end empties the list and closes the panel.
 */
import type { AnalyticsJob } from '@shared/analytics/analytics-jobs';
import { isActiveJob } from '@shared/analytics/job-status';
import { create } from 'zustand';
import { ACCOUNT, onIdentityChange } from './identity-change';

const MAX_JOBS = 50;

interface AnalyticsJobsState {
  /** The queue panel's copy of the server's list, newest first. */
  readonly jobs: readonly AnalyticsJob[];
  readonly panelOpen: boolean;
  setJobs(jobs: readonly AnalyticsJob[]): void;
  upsertJob(job: AnalyticsJob): void;
  removeJob(jobId: string): void;
  /** Only here: the server keeps its jobs. */
  clearCompleted(): void;
  setPanelOpen(open: boolean): void;
  togglePanel(): void;
}

export const useAnalyticsJobsStore = create<AnalyticsJobsState>((set, get) => ({
  jobs: [],
  panelOpen: false,
  setJobs: (jobs) => set({ jobs: jobs.slice(0, MAX_JOBS) }),
  upsertJob(job) {
    const { jobs, setJobs } = get();
    const index = jobs.findIndex(({ id }) => id === job.id);
    // A known job is replaced where it stands, so progress doesn't reorder the list. An unknown
    // one goes first, and when 50 are already held the last one drops out.
    setJobs(index < 0 ? [job, ...jobs] : jobs.with(index, job));
  },
  removeJob: (jobId) => set({ jobs: get().jobs.filter(({ id }) => id !== jobId) }),
  clearCompleted: () => set({ jobs: get().jobs.filter(isActiveJob) }),
  setPanelOpen: (panelOpen) => set({ panelOpen }),
  togglePanel: () => set({ panelOpen: !get().panelOpen }),
}));

onIdentityChange(ACCOUNT, () => useAnalyticsJobsStore.setState({ jobs: [], panelOpen: false }));
