// Tables of this machine's own: work that waits for the server.

export const PENDING_CHANGES = '_pending_changes';
/** Parked after failing for long: the user decides about them. */
export const UNSENT_CHANGES = '_unsent_changes';
export const PROGRAM_ADOPTIONS = '_program_adoptions';
export const PENDING_DAY_OVERRIDES = '_pending_day_overrides';
export const STUDIO_COMMANDS = '_program_studio_commands';
export const STUDIO_DRAFTS = '_program_studio_drafts';
export const STUDIO_INSTANCE_DRAFTS = '_program_studio_instance_drafts';
/** Which conversations were read while the server was out of reach. */
export const READ_MARKS = '_chat_read_marks';
export const WINDOW_QUEUE = '_mutation_queue';
/** The consents under which each record of the windows' queue was made. */
export const WINDOW_INTENTS = '_legal_health_intents';
