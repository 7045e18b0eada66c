import {
  addNotice,
  noticeBoard,
  onNoticeTap,
  removeNotice,
  takeMissedNoticeTap,
} from './noticeBoard';
import type { Notifications } from './notifications.types';

const granted = { isGranted: true, canAsk: false };

/** The page shows its notices itself, so that two phones in one browser don't share them. */
export const notifications: Notifications = {
  showInForeground: () => {},
  createChannel: async () => {},
  readPermission: async () => granted,
  askPermission: async () => granted,
  show: async (notice) => addNotice(notice),
  dismiss: async (id) => removeNotice(id),
  async dismissWhere(fits) {
    const { notices } = noticeBoard.getState();
    noticeBoard.setState({ notices: notices.filter(({ data }) => !fits(data)) });
  },
  dismissAll: async () => noticeBoard.setState({ notices: [] }),
  onTap: onNoticeTap,
  // The page's notices run them by themselves.
  onQuickAction: () => {},
  takeMissedTap: async () => takeMissedNoticeTap(),
};
