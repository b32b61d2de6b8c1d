import { config } from '../../core/config';

/** Hands the method the whole address of the path, on the server of the moment, ahead of the caller's arguments. */
export function Endpoint(path: string) {
  return (_target: object, _name: string | symbol, descriptor: PropertyDescriptor): void => {
    const method = descriptor.value;
    descriptor.value = function (this: unknown, ...values: unknown[]) {
      return method.call(this, config.APIEndpoint + path, ...values);
    };
  };
}
