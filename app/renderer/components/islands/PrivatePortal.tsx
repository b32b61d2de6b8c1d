import { type ReactNode, useInsertionEffect, useState } from 'react';
import { createPortal } from 'react-dom';

function createHolder(): HTMLElement {
  const holder = document.createElement('div');
  holder.style.display = 'contents';
  return holder;
}

/**
 * Views empty the containers that they share with components. A portal straight into such a container
 * would later fail to remove its nodes and take the whole tree down; a child of its own stays intact.
 */
export function PrivatePortal({ container, children }: { container: Element; children?: ReactNode }) {
  const [holder] = useState(createHolder);

  // Runs before the children's layout effects, which measure and take the focus.
  useInsertionEffect(() => {
    container.append(holder);
    return () => holder.remove();
  }, [container, holder]);

  return createPortal(children, holder);
}
