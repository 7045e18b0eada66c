/** Not built yet: comes with the backups in Settings. */
export async function maybeRunAutomaticProBackup(_userId: string): Promise<void> {}
