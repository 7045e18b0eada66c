type Fields = Record<string, unknown>;

export type ChatTask = (payload: Fields) => Promise<void>;

/** The app's own Android service that shows chat messages and their quick actions. */
export interface ChatNotificationModule {
  complete(
    notificationId: number,
    operationId: string,
    operation: string,
    isSuccess: boolean,
    text: string,
  ): Promise<void> | void;
}

export interface ChatTaskHost {
  /** Null in builds that come without the service. */
  module: ChatNotificationModule | null;
  /** Lets Android run the task without opening the app. */
  register(name: string, task: ChatTask): void;
}
