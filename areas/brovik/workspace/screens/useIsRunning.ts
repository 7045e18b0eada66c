import { useTaskOf } from '@/store/useTask';
import { tasksOf } from '../tasks';
import { useWorkspace } from './useWorkspace';

/** Whether the workspace's task with this key still runs. */
export const useIsRunning = (key: string): boolean =>
  useTaskOf(tasksOf(useWorkspace()), key).isBusy;
