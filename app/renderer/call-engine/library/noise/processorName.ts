/**
 * Names the processor alike for registering it and for creating its node.
 */
export const PROCESSOR_NAME = 'noise-suppression-worklet';
