/** Not built yet: comes with the backups in Settings. */
export async function synchronizeStateMapping(_userId: string): Promise<void> {}
