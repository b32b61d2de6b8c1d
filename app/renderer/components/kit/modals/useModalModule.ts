import { useLayoutEffect, useMemo, useState } from 'react';
import { type ModalName, type ModalOptions, type ModalResult, ModalsStore } from './ModalsStore';

/** Makes the calling component the controller of a modal: it holds the props and the promise of the opening. */
export function useModalModule<Name extends ModalName>(name: Name) {
  const [modalProps, setModalProps] = useState<ModalOptions<Name> | null>(null);

  const actions = useMemo(() => {
    let pending: { resolve(result: ModalResult<Name>): void; reject(): void } | undefined;
    const end = () => {
      pending = undefined;
      setModalProps(null);
    };
    return {
      open: (props?: ModalOptions<Name>) =>
        new Promise<ModalResult<Name>>((resolve, reject) => {
          // A later opening takes the place of the one that is shown.
          pending?.reject();
          pending = { resolve, reject };
          setModalProps({ ...props });
        }),
      close() {
        pending?.reject();
        end();
      },
      apply(result: ModalResult<Name>) {
        pending?.resolve(result);
        end();
      },
    };
  }, []);

  // Before the ordinary effects of the page, which may already open a modal.
  useLayoutEffect(() => ModalsStore.getState().registerModal(name, actions), [name, actions]);

  return { isOpen: modalProps !== null, modalProps, ...actions };
}
