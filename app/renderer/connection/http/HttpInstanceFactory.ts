import axios, {
  type AxiosInstance,
  type AxiosResponse,
  type CreateAxiosDefaults,
  type InternalAxiosRequestConfig,
} from 'axios';

interface InterceptorPair<Value> {
  onFulfilled?: (value: Value) => Value | Promise<Value>;
  onRejected?: (error: unknown) => unknown;
}

/** Makes clients that share interceptors. Request interceptors run last added first. */
export class HttpInstanceFactory {
  readonly requestInterceptors: InterceptorPair<InternalAxiosRequestConfig>[] = [];
  readonly responseInterceptors: InterceptorPair<AxiosResponse>[] = [];
  readonly baseInstance: AxiosInstance;

  constructor(options?: CreateAxiosDefaults) {
    this.baseInstance = axios.create(options);
  }

  addRequestInterceptor(pair: InterceptorPair<InternalAxiosRequestConfig>): void {
    this.requestInterceptors.push(pair);
    this.baseInstance.interceptors.request.use(pair.onFulfilled, pair.onRejected);
  }

  addResponseInterceptor(pair: InterceptorPair<AxiosResponse>): void {
    this.responseInterceptors.push(pair);
    this.baseInstance.interceptors.response.use(pair.onFulfilled, pair.onRejected);
  }

  createInstance(options?: CreateAxiosDefaults): AxiosInstance {
    const instance = axios.create(options);
    for (const pair of this.requestInterceptors) instance.interceptors.request.use(pair.onFulfilled, pair.onRejected);
    for (const pair of this.responseInterceptors) instance.interceptors.response.use(pair.onFulfilled, pair.onRejected);
    return instance;
  }
}
