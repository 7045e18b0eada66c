/** The least time between two automatic backups. At 0 nobody can switch them on. */
export const autoBackupMinIntervalMinutes = Number(
  process.env.EXPO_PUBLIC_AUTO_BACKUP_MINUTES || 24 * 60,
);

export const HAS_AUTOMATIC_BACKUPS =
  Number.isFinite(autoBackupMinIntervalMinutes) && autoBackupMinIntervalMinutes > 0;
