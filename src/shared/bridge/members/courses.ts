import { request } from '../member';

export interface ClientCourseProgress {
  readonly courseId: string;
  readonly totalLessons: number;
  readonly completedLessons: number;
  /** A whole number from 0 to 100. */
  readonly percent: number;
  readonly lastCompletedAt: string | null;
}

/** What is computed from the course library; its rows are entities. */
export const courseMembers = {
  getClientCourseProgress: request<[clientId: string], readonly ClientCourseProgress[]>(
    'courses:client-progress',
  ),
};
