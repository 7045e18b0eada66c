/*
 * Shows the controls and the progress text for one film, which is found by its key in the films
 * store. useFilm gathers what the store, the running task and the file itself say about that key;
 * FilmSteps makes buttons of it and FilmStatus a line of text. Neither starts anything itself:
 * recording and retrying are left to the callbacks of the screen around them.
 */
import { files } from '@/platform/storage/files';
import { Button } from '@/ui/Button';
import { Text } from '@/ui/Text';
import { useIsRunning } from '../../workspace/screens/useIsRunning';
import { useSlice } from '../../workspace/screens/useWorkspace';
import { filmIsLost, films, filmTask } from '../films';

export function useFilm(key: string) {
  const isOwn = useSlice(films, (now) => now.busyKey === key);
  // The store holds one busyKey, so the running task is put down to that film alone and other
  // films don't show as busy.
  const isBusy = useIsRunning(filmTask) && isOwn;
  const status = useSlice(films, (now) => now.statuses[key] ?? '');
  const film = useSlice(films, (now) => now.kept[key]);
  const isStored = useSlice(films, (now) => Boolean(now.stored[key]));
  // A kept record counts only while its file can still be read; otherwise the film is lost.
  const isKept = film !== undefined && files.isReadable(film.uri);
  return { isBusy, status, isKept, isLost: film !== undefined && !isKept, isStored };
}

interface FilmStepsProps {
  filmKey: string;
  label: string;
  retryLabel: string;
  /** Beside the main action of the card. */
  isQuiet?: boolean;
  onRecord: () => void;
  onRetry: () => void;
}

/** Takes a film, or goes on with one that could not be uploaded. */
export function FilmSteps({
  filmKey,
  label,
  retryLabel,
  isQuiet = false,
  onRecord,
  onRetry,
}: FilmStepsProps) {
  const { isBusy, isKept, isLost, isStored } = useFilm(filmKey);
  // A stored film can be retried without its local file, which is why the warning below needs both
  // lost and not stored.
  const canRetry = isKept || isStored;
  return (
    <>
      {isLost && !isStored && (
        <Text variant="note" color="warning">
          {filmIsLost}
        </Text>
      )}
      {canRetry && <Button label={retryLabel} disabled={isBusy} onPress={onRetry} />}
      <Button
        kind={canRetry || isQuiet ? 'quiet' : 'filled'}
        icon="videocam"
        label={label}
        busy={isBusy}
        busyLabel="Recording / Uploading…"
        onPress={onRecord}
      />
    </>
  );
}

export function FilmStatus({ filmKey }: { filmKey: string }) {
  const { status } = useFilm(filmKey);
  if (!status) return null;
  return (
    <Text variant="note" color="softText" accessibilityLiveRegion="polite">
      {status}
    </Text>
  );
}
