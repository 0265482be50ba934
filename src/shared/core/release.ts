/** Ends whatever handed it back: a subscription, a timer, an open resource. */
export type Release = () => void;
