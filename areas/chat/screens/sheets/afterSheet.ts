import { motion } from '@/ui/theme';

/** Runs an action that needs the focus, which the closing sheet holds until its animation ends. */
export function afterSheet(act: () => void): void {
  setTimeout(act, motion.move + 80);
}
