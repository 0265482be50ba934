/*
 * Accepts or dismisses a progression suggestion by its id; both answers carry only the id of a
 * review.
 */
import { request } from '../member';

export interface ProgressionReview {
  readonly id: string;
}

export const progressionMembers = {
  acceptProgression: request<[suggestionId: string], ProgressionReview>('progression:accept'),
  dismissProgression: request<[suggestionId: string], ProgressionReview>('progression:dismiss'),
};
