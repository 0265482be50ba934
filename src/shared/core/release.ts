/** Ends whatever returned it: a subscription, a timer, an open resource. */
export type Release = () => void;

export const releaseAll =
  (releases: readonly Release[]): Release =>
  () => {
    for (const release of releases) release();
  };
