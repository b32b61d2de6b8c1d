/*
 * Carries the forwarded flag down the tree; without a provider it is false.
 */
import { createContext, useContext } from 'react';

export const ForwardProvider = createContext(false);

export const useIsForward = () => useContext(ForwardProvider);
