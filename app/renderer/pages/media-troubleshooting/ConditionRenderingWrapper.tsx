// biome-ignore-all lint/correctness/noComponentHookFactories: called once per component, when its module loads
import type { ComponentType, PropsWithChildren } from 'react';
import { TYPES } from '../../../shared/targets';
import { useContainer } from '../kit';

interface Conditions {
  renderCondition?: boolean;
  renderPlatforms?: string[];
}

/**
 * Shows the children if the condition holds and the platform is listed. Without a list each
 * platform passes, while an empty list lets none through, since `includes` then gives false and
 * not undefined.
 */
export function ConditionRenderingWrapper({
  renderCondition = true,
  renderPlatforms,
  children,
}: PropsWithChildren<Conditions>) {
  const platform = useContainer(TYPES.PlatformTarget) ?? '';
  return renderCondition && (renderPlatforms?.includes(platform) ?? true) ? children : null;
}

/**
 * Meant for module level: each call makes a new component type, and React would remount its
 * content if that happened during rendering.
 */
export function withPlatformCondition(Component: ComponentType, platforms: string[]): ComponentType {
  return function OnPlatforms() {
    return (
      <ConditionRenderingWrapper renderPlatforms={platforms}>
        <Component />
      </ConditionRenderingWrapper>
    );
  };
}
