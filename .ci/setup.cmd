@rem What play.cmd and test.cmd need besides the project.
@set DOTNET_SKIP_WORKLOAD_INTEGRITY_CHECK=1
@dotnet --list-sdks 2>nul | findstr /r /b "[1-9][0-9]\." >nul
@if errorlevel 1 (echo Strovia is built with the .NET 10 SDK, which isn't here: https://dotnet.microsoft.com/download& exit /b 1)
@exit /b 0
