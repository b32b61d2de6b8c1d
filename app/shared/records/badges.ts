import * as z from 'zod/mini';

export enum BadgePosition {
  LeftTop = 'left-top',
  RightTop = 'right-top',
  LeftBottom = 'left-bottom',
  RightBottom = 'right-bottom',
  Center = 'center',
}

export enum BadgeInfoType {
  UnreadMessages = 'unread-messages',
  UnreadChats = 'unread-chats',
}

export const badgeStyleSchema = z.object({
  badgeSize: z.number().check(z.gte(0), z.lte(1)),
  position: z.enum(BadgePosition),
});
export type BadgeStyle = z.infer<typeof badgeStyleSchema>;

export const badgeCountSchema = z.object({ chatCount: z.number(), messageCount: z.number() });
export type BadgeCount = z.infer<typeof badgeCountSchema>;
