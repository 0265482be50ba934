/*
 * Chooses the muscle map's figure by the gender in the user's profile, undefined without a
 * profile.
 */
import { useLookupStore } from '@/stores/lookup-store';
import { type MuscleMapFigure, muscleMapFigureForGender } from '../lib/body-geometry';

export const useMuscleMapFigure = (userId: string | null | undefined): MuscleMapFigure =>
  useLookupStore(({ profiles }) => muscleMapFigureForGender(profiles.get(userId ?? '')?.gender));
