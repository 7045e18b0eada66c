import {
  noticeBoard,
  onNoticeTap,
  removeNotice,
  showNotice,
  takeMissedNoticeTap,
} from './noticeBoard';
import type { Notifications } from './notifications.types';

const granted = { isGranted: true, canAsk: false };

/** Shown in the page: browser notifications would be shared by two phones in one browser. */
export const notifications: Notifications = {
  showInForeground: () => {},
  createChannel: async () => {},
  readPermission: async () => granted,
  askPermission: async () => granted,
  show: async (notice) => showNotice(notice),
  dismiss: async (id) => removeNotice(id),
  async dismissWhere(fits) {
    const { notices } = noticeBoard.getState();
    noticeBoard.setState({ notices: notices.filter(({ data }) => !fits(data)) });
  },
  dismissAll: async () => noticeBoard.setState({ notices: [] }),
  onTap: onNoticeTap,
  // The page's notifications run quick actions directly.
  onQuickAction: () => {},
  takeMissedTap: async () => takeMissedNoticeTap(),
};
