/*
 * Maps a chapter's name to its icon, with a general icon for names it doesn't know.
 */
import type { IconName } from '@/ui/Icon';

/**
 * Partial keeps the fallback below necessary to the compiler, as any string may be looked up.
 */
const icons: Partial<Record<string, IconName>> = {
  'Professional Presence': 'person-circle-outline',
  'Your Beginning': 'compass-outline',
  'Skills & Craft': 'construct-outline',
  'Languages & Communication': 'language-outline',
  "Where You've Worked": 'briefcase-outline',
  'Learning & Development': 'school-outline',
  "What You've Built": 'cube-outline',
  'Your Achievements': 'ribbon-outline',
  'Your Orvanta Journey': 'sparkles-outline',
};

export const chapterIcon = (chapter: string): IconName => icons[chapter] ?? 'layers-outline';
