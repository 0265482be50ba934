import type { SetVideoReference } from '@shared/chat/set-video-reference';
import type { Client } from './demo-data';
import { EXERCISES, exerciseId } from './exercises.data';
import type { Seed } from './seed';

/** The last Monday before today, when legs are trained. */
export const filmedDay = (seed: Seed): number => -((seed.now.getUTCDay() + 5) % 7) - 1;

/** The set that the first client filmed for her trainer. */
export function filmedSet(seed: Seed, client: Client): SetVideoReference {
  const date = seed.day(filmedDay(seed));
  const set_number = 2;
  return {
    client_id: client.id,
    session_id: seed.id('session', client.id, date),
    session_exercise_id: seed.id('session-exercise', client.id, date, 'squat'),
    set_id: seed.id('set', client.id, date, 'squat', set_number),
    media_id: seed.id('set-video', client.id),
    exercise_id: exerciseId(seed, 'squat'),
    session_name: 'Unterkörper',
    exercise_name: EXERCISES.squat.de,
    set_number,
  };
}
