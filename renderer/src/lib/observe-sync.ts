/** Tells the sync diagnosis what the user has really seen. There may be none, and nobody waits. */
export async function observeSync(observation: object): Promise<void> {
  try {
    await window.desktopApi?.observeSyncDiagnosis?.(observation);
  } catch {
    // A lost observation must not interrupt what it describes.
  }
}
