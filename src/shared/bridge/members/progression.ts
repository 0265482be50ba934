import { request } from '../member';

/** Progression suggestions. */
export const progressionMembers = {
  acceptProgression: request<[suggestionId: string], unknown>('progression:accept'),
  dismissProgression: request<[suggestionId: string]>('progression:dismiss'),
};
