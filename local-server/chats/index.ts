import type { Area } from '../core';
import { chatRoutes } from './chatRoutes';

export const chats = { routes: chatRoutes } satisfies Area;
