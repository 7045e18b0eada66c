import { motion } from '@/ui/theme';

/** For what needs the focus: a sheet keeps it until it has slid away. */
export function afterSheet(act: () => void): void {
  setTimeout(act, motion.move + 80);
}
